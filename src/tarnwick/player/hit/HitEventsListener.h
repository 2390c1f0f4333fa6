#pragma once

#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Player::Hit {

struct HitRecord;

/// Hears of all hits and deaths of a match, in the same order on all clients; see HitManager::AddHitListener.
/// What is not overridden does nothing.
class HitEventsListener {
  public:
    virtual ~HitEventsListener() = default;
    /// A hit has counted. The victim's health is what it left; dead players are already gone from the scene.
    virtual void OnHitEvent(const HitRecord& record) {}
    /// The player has died without being shot.
    virtual void OnSuicideEvent(const RoomPlayer& player) {}
};

}  // namespace Vornhelm::Tarnwick::Player::Hit

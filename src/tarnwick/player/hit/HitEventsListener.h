#pragma once

#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Player::Hit {

struct HitRecord;

/// Notified of hits and deaths in a match, in the same order on all clients; see
/// HitManager::AddHitListener. The default implementations do nothing.
class HitEventsListener {
  public:
    virtual ~HitEventsListener() = default;
    /// Called when a hit has counted. The victim's health is already reduced. A dead victim is already
    /// hidden, or removed if it is the local player.
    virtual void OnHitEvent(const HitRecord& record) {}
    /// Called when a player has died without a hit, as by falling off the level.
    virtual void OnSuicideEvent(const RoomPlayer& player) {}
};

}  // namespace Vornhelm::Tarnwick::Player::Hit

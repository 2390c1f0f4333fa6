#pragma once

#include "engine/runtime/Ref.h"

namespace Vornhelm::Tarnwick::Player {

class PlayerController;

/// Notified when players of a match spawn and when they are removed; see PlayerManager::AddPlayerListener.
/// The default implementations do nothing.
class PlayerEventsListener {
  public:
    using PlayerRef = Engine::Ref<PlayerController>;

    virtual ~PlayerEventsListener() = default;
    /// Called when the local player has spawned, and can be queried and controlled.
    virtual void OnLocalPlayerInstantiated(const PlayerRef& player) {}
    /// Called before the player's object returns to the pool.
    virtual void OnLocalPlayerDestroyed(const PlayerRef& player) {}
    /// Called when another player has appeared.
    virtual void OnRemotePlayerInstantiated(const PlayerRef& player) {}
    virtual void OnRemotePlayerDestroyed(const PlayerRef& player) {}
};

}  // namespace Vornhelm::Tarnwick::Player

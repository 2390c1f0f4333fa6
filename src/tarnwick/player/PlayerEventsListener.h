#pragma once

#include "engine/runtime/Ref.h"

namespace Vornhelm::Tarnwick::Player {

class PlayerController;

/// Hears of the players of a match who come and go; see PlayerManager::AddPlayerListener. What is not
/// overridden does nothing.
class PlayerEventsListener {
  public:
    using PlayerRef = Engine::Ref<PlayerController>;

    virtual ~PlayerEventsListener() = default;
    /// The own player begins a life. He can be asked and driven from now on.
    virtual void OnLocalPlayerInstantiated(const PlayerRef& player) {}
    /// Before his object goes back to the pool.
    virtual void OnLocalPlayerDestroyed(const PlayerRef& player) {}
    /// The first snapshot of another player's life is being shown.
    virtual void OnRemotePlayerInstantiated(const PlayerRef& player) {}
    virtual void OnRemotePlayerDestroyed(const PlayerRef& player) {}
};

}  // namespace Vornhelm::Tarnwick::Player

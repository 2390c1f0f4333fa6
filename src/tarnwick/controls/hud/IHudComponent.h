#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {
class PlayerController;
}

namespace Vornhelm::Tarnwick::Controls {

/// A component of the HUD. `HUDView` updates those below it, and those that the match adds.
class IHudComponent {
  public:
    virtual ~IHudComponent() = default;

    /// Called when the HUD changes to another player, or to none. Components that are added later have to get
    /// the current player from `Refresh`.
    virtual void SetPlayer(const Ref<Player::PlayerController>& player) = 0;
    /// Called once per frame while there is a player. If it throws, the components after it are not
    /// refreshed.
    virtual void Refresh(const Ref<Player::PlayerController>& player) = 0;
};

}  // namespace Vornhelm::Tarnwick::Controls

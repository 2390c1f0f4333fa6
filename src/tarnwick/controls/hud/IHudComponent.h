#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {
class PlayerController;
}

namespace Vornhelm::Tarnwick::Controls {

/// A piece of the head-up display. `HUDView` drives those that it holds and those that a mode adds.
class IHudComponent {
  public:
    virtual ~IHudComponent() = default;

    /// The display now shows another player, or none. A piece that is added later does not hear of the
    /// present one, so it takes him from `Refresh`.
    virtual void SetPlayer(const Ref<Player::PlayerController>& player) = 0;
    /// Once a frame while there is a player. An error ends the frame for all pieces behind this one.
    virtual void Refresh(const Ref<Player::PlayerController>& player) = 0;
};

}  // namespace Vornhelm::Tarnwick::Controls

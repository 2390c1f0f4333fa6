#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {
class PlayerController;
}

namespace Vornhelm::Tarnwick::Effects {

/// Shows one character through walls, on the camera that it sits on.
class HighlightEffect : public Component {
    REFLECTED(HighlightEffect, Component)

  public:
    /// None switches it off.
    void SetTarget(const Ref<Player::PlayerController>& target) { _target = target; }
    const Ref<Player::PlayerController>& Target() const { return _target; }

  private:
    Ref<Player::PlayerController> _target;
};

}  // namespace Vornhelm::Tarnwick::Effects

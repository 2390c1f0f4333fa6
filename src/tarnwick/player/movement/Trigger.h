#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// Feels what is close below the own player: he stands on it, although his capsule may not touch it.
class Trigger : public Component {
    REFLECTED(Trigger, Component)

  public:
    /// Something was there since the last frame.
    bool IsTouching() const { return _isTouching; }

  private:
    bool _isTouching = false;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

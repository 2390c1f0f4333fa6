#pragma once

#include "tarnwick/player/movement/GroundedMovementState.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// On the ground, upright and moving. Every life begins in this state.
class WalkState : public GroundedMovementState {
  public:
    using GroundedMovementState::GroundedMovementState;

  protected:
    void OnEnter() override;
    void OnTick() override;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

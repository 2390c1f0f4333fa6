#pragma once

#include "tarnwick/player/movement/MovementState.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// Base of the states on the ground: walking, standing, crouching.
class GroundedMovementState : public MovementState {
  public:
    using MovementState::MovementState;

  protected:
    /// Applies input and gravity, and changes to the jump state if the player jumps or has no ground. Called
    /// by the derived states in each tick.
    void GroundStep();
    /// Turns the model back to where the player looks: in IdleState, it may have faced another way.
    void OnPostStep() override;

  private:
    void SmoothAnimVelocity();
    bool IsOnGround() const;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

#pragma once

#include "tarnwick/player/movement/MovementState.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// Base of the states on the ground: walking, standing, crouching.
class GroundedMovementState : public MovementState {
  public:
    using MovementState::MovementState;

  protected:
    /// Runs, is pulled down, and leaves the ground when he jumps or has none. Each state's tick calls it.
    void GroundStep();
    /// Brings his model back to where he looks, after a turn on the spot.
    void OnPostStep() override;

  private:
    void SmoothAnimVelocity();
    bool IsOnGround() const;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

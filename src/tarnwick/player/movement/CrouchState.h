#pragma once

#include "tarnwick/player/movement/GroundedMovementState.h"
#include "tarnwick/player/movement/MovementStateRecords.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// Crouching, moving or at rest. The player only stands up if there is room.
class CrouchState : public GroundedMovementState {
  public:
    using GroundedMovementState::GroundedMovementState;

    const CrouchStateRecord& Record() const { return _record; }

  protected:
    void OnEnter() override;
    void OnTick() override;

  private:
    void Move();
    void Rest();

    CrouchStateRecord _record;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

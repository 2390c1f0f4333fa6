#pragma once

#include "tarnwick/player/movement/GroundedMovementState.h"
#include "tarnwick/player/movement/MovementStateRecords.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// Stands upright. His feet stay where they are while he looks around, until he looks more than 60° to the
/// side: then he turns on the spot.
class IdleState : public GroundedMovementState {
  public:
    using GroundedMovementState::GroundedMovementState;

    const IdleStateRecord& Record() const { return _record; }

  protected:
    void OnEnter() override;
    void OnTick() override;
    void OnPostStep() override;

  private:
    void Turn();
    void LookForTurn();

    IdleStateRecord _record;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

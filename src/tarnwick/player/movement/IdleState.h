#pragma once

#include "tarnwick/player/movement/GroundedMovementState.h"
#include "tarnwick/player/movement/MovementStateRecords.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// Standing upright. The feet stay where they are while the player looks around, until the view is more than
/// 60° to the side: then the player turns on the spot.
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
    void StartTurnIfNeeded();

    IdleStateRecord _record;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

#pragma once

#include "tarnwick/player/movement/MovementState.h"
#include "tarnwick/player/movement/MovementStateRecords.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// In the air, after a jump or over an edge. The player keeps the direction of the take-off.
class JumpState : public MovementState {
  public:
    using MovementState::MovementState;

    /// Sets whether the player jumps or falls.
    void SetPhase(JumpPhase phase) { _record.phase.SetState(phase, Now()); }
    const JumpStateRecord& Record() const { return _record; }

  protected:
    void OnEnter() override;
    void OnExit() override;
    void OnTick() override;

  private:
    bool HasLanded() const;
    void Fall();
    void TakeOff();
    void Fly();

    JumpStateRecord _record;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

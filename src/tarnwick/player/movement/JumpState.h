#pragma once

#include "tarnwick/player/movement/MovementState.h"
#include "tarnwick/player/movement/MovementStateRecords.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// In the air, after a jump or over an edge. He keeps the direction in which he took off.
class JumpState : public MovementState {
  public:
    using MovementState::MovementState;

    /// Right after the change to this state: whether he jumps or falls.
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

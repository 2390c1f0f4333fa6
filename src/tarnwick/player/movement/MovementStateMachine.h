#pragma once

#include "tarnwick/player/movement/CurvePlayer.h"
#include "tarnwick/player/movement/MovementSnapshot.h"
#include "tarnwick/player/movement/MovementStateRecords.h"
#include "tarnwick/player/movement/StateMachine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

class JumpState;
class MovementController;

/// The curves that the animator's weights follow, across all states.
struct MovementWeights {
    CurvePlayer airCurve;
    CurvePlayer stanceCurve;  // while crouching
};

/// The movement of one player: walking, standing, crouching or in the air. Each life has a state machine of
/// its own.
class MovementStateMachine : public StateMachine<MovementStateId> {
  public:
    /// Starts with WalkState, which has yet to be entered.
    explicit MovementStateMachine(MovementController& player);

    /// Starts a jump or a fall.
    void ChangeToJump(JumpPhase phase);

    MovementWeights& Weights() { return _weights; }

    /// Returns the current state and the previous one.
    MovementStatePair Export() const;
    /// Sets the states without leaving or entering any.
    void Import(const MovementStatePair& states);

  protected:
    /// Records an error for an unknown id.
    State* FindState(MovementStateId id) const override;

  private:
    MovementWeights _weights;
    JumpState* _jump = nullptr;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

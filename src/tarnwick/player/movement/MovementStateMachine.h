#pragma once

#include "tarnwick/player/movement/CurvePlayer.h"
#include "tarnwick/player/movement/MovementSnapshot.h"
#include "tarnwick/player/movement/MovementStateRecords.h"
#include "tarnwick/player/movement/StateMachine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

class JumpState;
class MovementController;

/// The curves that the weights of the animator follow, through all states.
struct MovementWeights {
    CurvePlayer airCurve;
    CurvePlayer stanceCurve;  // while he crouches
};

/// The ways in which one player moves: he walks, stands, crouches or is in the air. Each life has one of its
/// own.
class MovementStateMachine : public StateMachine<MovementStateId> {
  public:
    /// He walks, but that state is still to be entered.
    explicit MovementStateMachine(MovementController& player);

    /// He takes off, or falls.
    void ChangeToJump(JumpPhase phase);

    MovementWeights& Weights() { return _weights; }

    /// Which state is in force, and which was before.
    MovementStatePair Export() const;
    /// Neither leaves nor enters a state.
    void Import(const MovementStatePair& states);

  protected:
    /// An unknown id comes from a changed game. It is recorded as an error.
    State* FindState(MovementStateId id) const override;

  private:
    MovementWeights _weights;
    JumpState* _jump = nullptr;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

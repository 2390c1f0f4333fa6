#include "tarnwick/player/movement/MovementStateMachine.h"

#include "tarnwick/core/Log.h"
#include "tarnwick/player/movement/CrouchState.h"
#include "tarnwick/player/movement/IdleState.h"
#include "tarnwick/player/movement/JumpState.h"
#include "tarnwick/player/movement/WalkState.h"

namespace Vornhelm::Tarnwick::Player::Movement {

MovementStateMachine::MovementStateMachine(MovementController& player) {
    Add<WalkState>(MovementStateId::Walk, *this, player);
    Add<IdleState>(MovementStateId::Idle, *this, player);
    Add<CrouchState>(MovementStateId::Crouch, *this, player);
    _jump = &Add<JumpState>(MovementStateId::Jump, *this, player);
    SetState(MovementStateId::Walk);
    _weights.airCurve.Play(player.Tuning().initialCurves.airCurve.Id, 0.1f, player.GetTime());
}

void MovementStateMachine::ChangeToJump(JumpPhase phase) {
    ChangeState(MovementStateId::Jump);
    _jump->SetPhase(phase);
}

MovementStatePair MovementStateMachine::Export() const {
    MovementStatePair states;
    states.Current = Current()->Id();
    states.Previous = Previous() ? Previous()->Id() : states.Current;
    return states;
}
void MovementStateMachine::Import(const MovementStatePair& states) {
    SetState(states.Current);
    SetPrevious(GetState(states.Previous));
}

MovementStateMachine::State* MovementStateMachine::FindState(MovementStateId id) const {
    State* const state = GetState(id);
    if (!state) Log::Of<MovementStateMachine>().Error(Format("there is no movement state {0}", int32_t(id)));
    return state;
}

}  // namespace Vornhelm::Tarnwick::Player::Movement

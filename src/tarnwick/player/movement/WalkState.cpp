#include "tarnwick/player/movement/WalkState.h"

#include "tarnwick/player/movement/MovementStateMachine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

void WalkState::OnEnter() {
    if (ComesFrom(MovementStateId::Crouch)) Player().ReportStoodUp();
    SetStandingCapsule();
    Math().stanceSpeedFactor = Tuning().walk.speedFactor;
}

void WalkState::OnTick() {
    MovementMath& math = Math();
    math.stepDisplacement = Vector3::Zero;
    GroundStep();
    if (Input().Crouch) {
        Machine().ChangeState(MovementStateId::Crouch);
    } else if (Machine().Current() != this) {
        return;  // jumping or falling, even if the player has just come to rest
    } else if (math.HorizontalSpeed() < 0.1f) {
        Machine().ChangeState(MovementStateId::Idle);
    } else {
        math.airWeight.Current = Machine().Weights().airCurve.Evaluate(Now());
        math.stanceWeight.Current = Lerp(math.stanceWeight.Current, 1, DeltaTime() * 5);
    }
}

}  // namespace Vornhelm::Tarnwick::Player::Movement

#include "tarnwick/player/movement/IdleState.h"

#include "tarnwick/player/aim/AngleMath.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/player/movement/MovementStateMachine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

namespace {

constexpr float SmallestTurn = 60;  // degrees

}  // namespace

void IdleState::OnEnter() {
    _record.rootEuler = Root()->EulerAngles();
    _record.yaw = Model()->EulerAngles().y;
    _record.phase.SetState(IdlePhase::Standing, Now());
    SetStandingCapsule();
    if (ComesFrom(MovementStateId::Crouch)) Player().ReportStoodUp();
}

void IdleState::OnTick() {
    MovementMath& math = Math();
    math.stepDisplacement = Vector3::Zero;
    if (math.HorizontalSpeed() > 0.3f) Machine().ChangeState(MovementStateId::Walk);
    if (Input().Crouch) Machine().ChangeState(MovementStateId::Crouch);
    math.stanceWeight.Current = Lerp(math.stanceWeight.Current, 1, DeltaTime() * 5);
    math.airWeight.Current = Machine().Weights().airCurve.Evaluate(Now());
    if (_record.phase.Current == IdlePhase::Rotating) Turn();
    if (_record.phase.Current == IdlePhase::Standing) StartTurnIfNeeded();
    GroundStep();
}

void IdleState::Turn() {
    const auto& turn = Tuning().turn;
    if (std::exchange(_record.phase.Changed, false)) {
        _record.turnBlend = (std::abs(_record.turnAngle) - SmallestTurn) / (180 - SmallestTurn);
        _record.turnTime = Lerp(turn.shortestTurnTime, turn.longestTurnTime, _record.turnBlend);
        Player().GetBodyAnimationController()->TurnInPlace(_record.turnAngle);
    }
    const float time = Now() - _record.phase.ChangeTime;
    const float position = _record.turnTime > 0 ? time / _record.turnTime : 1;
    const float progress = Lerp(turn.smallTurnCurve.Evaluate(position),
                                turn.largeTurnCurve.Evaluate(position), _record.turnBlend);
    _record.yaw = _record.startYaw + progress * _record.turnAngle;
    if (time > _record.turnTime) _record.phase.SetState(IdlePhase::Standing, Now());
}

void IdleState::StartTurnIfNeeded() {
    _record.phase.Changed = false;
    const float yaw = Model()->EulerAngles().y;
    const float angle = Aim::AngleMath::ShortestDelta(Root()->EulerAngles().y, yaw);
    if (std::abs(angle) <= SmallestTurn) return;
    _record.turnAngle = angle;
    _record.startYaw = yaw;
    _record.phase.SetState(IdlePhase::Rotating, Now());
}

void IdleState::OnPostStep() {
    const auto model = Model();
    const Vector3 angles = model->EulerAngles();
    model->SetEulerAngles({angles.x, _record.yaw, angles.z});
}

}  // namespace Vornhelm::Tarnwick::Player::Movement

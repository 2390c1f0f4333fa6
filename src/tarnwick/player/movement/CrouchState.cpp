#include "tarnwick/player/movement/CrouchState.h"

#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/player/movement/MovementStateMachine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

void CrouchState::OnEnter() {
    _record.stopped = false;
    _record.phase.SetState(CrouchPhase::Moving, Now());
    const auto& tuning = Tuning();
    SetCapsule(tuning.capsule.crouchHeight, tuning.capsule.crouchCenter);
    Player().ReportCrouched();
    Machine().Weights().stanceCurve.StartBlend(0.1f, tuning.crouch.stanceCurve, Math().stanceWeight.Current,
                                               Now());
    Math().stanceSpeedFactor = tuning.crouch.speedFactor;
}

void CrouchState::OnTick() {
    MovementMath& math = Math();
    MovementWeights& weights = Machine().Weights();
    math.stanceWeight.Current = weights.stanceCurve.IsFinished(Now()) ? weights.stanceCurve.EndValue()
                                                                      : weights.stanceCurve.Evaluate(Now());
    math.stepDisplacement = Vector3::Zero;
    if (!Input().Crouch && HasRoomToStand()) Machine().ChangeState(MovementStateId::Walk);
    math.airWeight.Current = weights.airCurve.Evaluate(Now());
    if (_record.phase.Current == CrouchPhase::Moving) Move();
    if (_record.phase.Current == CrouchPhase::Idle) Rest();
    GroundStep();
}

void CrouchState::Move() {
    if (std::exchange(_record.phase.Changed, false))
        Player().GetBodyAnimationController()->SetCrouchIdle(false);
    const float speed = Math().HorizontalSpeed();
    if (speed < 0.01f && !_record.stopped) {
        _record.stopped = true;
        _record.stoppedAt = Now();
    }
    if (speed > 0.1f) _record.stopped = false;
    if (speed < 0.2f) _record.phase.SetState(CrouchPhase::Idle, Now());
}

void CrouchState::Rest() {
    if (std::exchange(_record.phase.Changed, false)) {
        _record.stopped = false;
        Player().GetBodyAnimationController()->SetCrouchIdle(true);
    }
    if (Math().HorizontalSpeed() > 0.1f) _record.phase.SetState(CrouchPhase::Moving, Now());
}

}  // namespace Vornhelm::Tarnwick::Player::Movement

#include "tarnwick/player/movement/JumpState.h"

#include "engine/physics/CharacterCapsule.h"
#include "tarnwick/player/movement/MovementStateMachine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

namespace {

constexpr float Gravity = 16;         // metres per second squared
constexpr float ShortestJump = 0.3f;  // seconds
constexpr float CurveBlend = 0.2f;

}  // namespace

void JumpState::OnEnter() {
    MovementMath& math = Math();
    math.moveDirection = InputDirection().Normalized();
    math.takeoffAnimVelocity = math.animVelocity;
    Machine().Weights().airCurve.StartBlend(CurveBlend, Tuning().jump.takeoffAirCurve, math.airWeight.Current,
                                            Now());
    // A jump onto higher ground may end before the falling phase, which sets this.
    _record.fallStart = Now();
}

void JumpState::OnExit() {
    Machine().Weights().airCurve.StartBlend(CurveBlend, Tuning().jump.landingAirCurve,
                                            Math().airWeight.Current, Now());
    SetPhase(JumpPhase::NotStated);
}

void JumpState::OnTick() {
    Math().stepDisplacement = Vector3::Zero;
    if (HasLanded()) {
        _record.verticalSpeed = 0;
        Player().ReportLanded(Now() - _record.fallStart);
        Machine().ChangeState(HasRoomToStand() ? MovementStateId::Walk : MovementStateId::Crouch);
        return;
    }
    if (_record.phase.Current == JumpPhase::Landing) Fall();
    if (_record.phase.Current == JumpPhase::Starting) TakeOff();
    Fly();
}

bool JumpState::HasLanded() const {
    if (TimeInState() <= ShortestJump) return false;
    if (Player().GetCharacterController()->IsGrounded()) return true;
    // A player who is stuck between two rocks has no ground below.
    const MovementMath& math = Math();
    return _record.verticalSpeed < -1 && math.stepTime > 0 && math.Displacement().y > -0.001f;
}

void JumpState::Fall() {
    if (std::exchange(_record.phase.Changed, false)) {
        _record.fallStart = Now();
        _record.fallTime = 0;
    }
    _record.fallTime += DeltaTime();
    float& weight = Math().airWeight.Current;
    weight = Lerp(weight, 0, DeltaTime() * 5);
}

void JumpState::TakeOff() {
    MovementMath& math = Math();
    if (std::exchange(_record.phase.Changed, false)) {
        _record.verticalSpeed = Tuning().jump.takeoffSpeed;
        Player().ReportJumped();
    } else if (math.Displacement().y < _record.verticalSpeed * math.stepTime / 2) {
        // A ceiling has stopped the player, who would otherwise stick to it until the speed is used up.
        _record.verticalSpeed = std::min(_record.verticalSpeed, 0.f);
    }
    if (TimeInState() > 0.1f && Player().GetCharacterController()->Velocity().y < 0)
        SetPhase(JumpPhase::Landing);
    math.airWeight.Current = Machine().Weights().airCurve.Evaluate(Now());
    math.stanceWeight.Current = Lerp(math.stanceWeight.Current, 1, DeltaTime() * 4);
}

void JumpState::Fly() {
    MovementMath& math = Math();
    const float time = DeltaTime();
    const float before = std::exchange(_record.verticalSpeed, _record.verticalSpeed - Gravity * time);
    math.stepDisplacement += Root()->Up() * ((before + _record.verticalSpeed) / 2 * time);

    const CurveParameters& least = Tuning().jump.airSpeedCurve;
    const float minSpeed =
        CurveParameters::EvaluateCurve(least.Curve, least.Duration, EnterTime(), Now()) * least.Scale;
    const float measured = math.HorizontalSpeed();
    // A player who is pushed out of a rock's edge can move much farther than a step; this must not add speed.
    const float speed = std::min(measured > minSpeed ? measured : minSpeed, Tuning().baseSpeed);
    // After landing, players keep the speed that they had in the air.
    Vector2& input = math.smoothedInput.Current;
    if (math.maxSpeed > 0) input = input.Normalized() * (speed / math.maxSpeed);
    math.animVelocity = Vector2::Lerp(math.animVelocity, math.takeoffAnimVelocity * 0.3f, time * 2);
    math.stepDisplacement += math.moveDirection * (speed * time);
}

}  // namespace Vornhelm::Tarnwick::Player::Movement

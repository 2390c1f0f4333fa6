#include "tarnwick/player/animation/ArmsAnimationController.h"

#include "engine/scene/Clock.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/FootstepListener.h"
#include "tarnwick/player/PlayerOcclusionController.h"
#include "tarnwick/player/aim/AngleMath.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/player/movement/MovementController.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/animation/WeaponAnimationParameters.h"

namespace Vornhelm::Tarnwick::Player::Arms {

FIELDS(ArmsBoneSet, bones)
FIELDS(ArmsSwayState, responseCurve, normalizer, jumpCurve, jumpDuration, landingCurve, landingDuration,
       landingStrengthCurve)
FIELDS(FootstepTraceParameters, deadZoneTime, minimumSpeed, catchUpCadenceCurve, maximumCatchUpRate,
       firstPersonCadenceCurve, thirdPersonCadenceCurve)
FIELDS(ArmsAnimationParameters, bobXCurve, bobYCurve, bobZCurve, bobFadeInCurve)
FIELDS(ArmsAnimationController, _boneSet, _swayState, _aimReference, _armsRoot, _footstepTraceParameters,
       _armsAnimationParametres)

using Aim::AngleMath;

// --- Set-up ---

void ArmsAnimationController::OnReset() {
    Controller::OnReset();
    _bodyAnimation = GetComponent<Animation::BodyAnimationController>();
    _movement = GetComponent<Movement::MovementController>();
    _occludee = GetComponent<Occlusion::PlayerOcclusionController>();
    _footstepListeners = GetComponents<FootstepListener>();
    _holder = SceneObject::Create("ArmsHolder", GetTransform())->GetTransform();
    for (const Ref<Transform>& marker : _boneSet.bones) {
        Vector3PairMessage& pose = _markerPoses.emplace_back();
        pose.Position = marker->LocalPosition();
        pose.EulerAngles = marker->LocalEulerAngles();
    }
}

void ArmsAnimationController::OnBipedMapChanged(const Ref<Player::BipedMap>& map) {
    Controller::OnBipedMapChanged(map);
    _holder->SetParent(map->GetBone(Player::BipedMap::Bone::Spine2), false);
}

void ArmsAnimationController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
    _lastAimAngles = _armsRoot->EulerAngles();
    _bobOffset = {};
    _shakeMultiplier = 0;
    _traceState = FootstepTraceState::NotStated;
    _traceStart = _deadZoneStart = _lastCycle = _previousCycle = 0;
    _isCounting = false;
    _phaseA = _phaseB = 0;
}

void ArmsAnimationController::OnWeaponChanged(const Ref<Inventory::WeaponController>& weapon) {
    const auto& parameters = weapon->AnimationParameters();
    _holder->SetLocalPosition(parameters->fpsCamOffset.Position);
    _holder->SetLocalEulerAngles(parameters->fpsCamOffset.EulerAngles);
    _shakeMultiplier = parameters->ArmsShakeMult;
}

void ArmsAnimationController::SetHolderPose(const Vector3PairMessage& pose) {
    _holder->SetLocalPosition(pose.Position);
    _holder->SetLocalEulerAngles(pose.EulerAngles);
    PlaceArms();
}
void ArmsAnimationController::PlaceArms() {
    _armsRoot->SetPosition(_holder->Position());
    _armsRoot->SetRotation(_holder->Rotation());
}

// --- Sway and bob, in first person ---

void ArmsAnimationController::OnJumped() {
    _jumpPhase = ArmsJumpPhase::Jumped;
    _jumpTime = Clock::Time();
}
void ArmsAnimationController::OnLanded(float fallTime) {
    _jumpPhase = ArmsJumpPhase::Landed;
    _landingTime = Clock::Time();
    _landingStrength = fallTime;
}

void ArmsAnimationController::OnAimApplied() {
    if (!IsFps()) return;
    Bob();
    Sway();
}

void ArmsAnimationController::Bob() {
    Vector3 target;
    if (_isCounting) {
        const ArmsAnimationParameters& bob = _armsAnimationParametres;
        target = Vector3(bob.bobXCurve.Evaluate(_phaseA), bob.bobYCurve.Evaluate(_phaseA),
                         bob.bobZCurve.Evaluate(_phaseA)) *
                 (0.01f * _shakeMultiplier * _bobFade);
    }
    _bobOffset = Vector3::Lerp(_bobOffset, target, Clock::FrameTime() * 20);
}

void ArmsAnimationController::Sway() {
    if (const float deltaTime = Clock::FrameTime(); deltaTime > 0) FollowTurns(deltaTime);
    const Vector3PairMessage pose = SwayPose();
    _armsOffset.Position = pose.Position - _markerPoses[0].Position + _bobOffset;
    _armsOffset.EulerAngles = pose.EulerAngles - _markerPoses[0].EulerAngles;
    PlaceArms();
}

void ArmsAnimationController::FollowTurns(float deltaTime) {
    const Vector3 angles = _aimReference->EulerAngles();
    const Vector3 velocity = AngleMath::ShortestDeltas(angles, _lastAimAngles) / deltaTime;
    _lastAimAngles = angles;
    _angularVelocity = Vector3::Lerp(_angularVelocity, velocity, deltaTime * 15);

    const auto respond = [this](float speed) {
        const float share = speed / _swayState.normalizer;
        return std::copysign(_swayState.responseCurve.Evaluate(std::abs(share)), share);
    };
    _yawSway = Lerp(_yawSway, respond(_angularVelocity.y), deltaTime * 10);
    _pitchSway = Lerp(_pitchSway, respond(_angularVelocity.x) - JumpKick(), deltaTime * 10);
    _speedBlend = Lerp(_speedBlend, 0.25f * _movement->HorizontalSpeed(), deltaTime * 13);
}

float ArmsAnimationController::JumpKick() {
    if (_jumpPhase == ArmsJumpPhase::NotStated) return 0;
    const bool isJump = _jumpPhase == ArmsJumpPhase::Jumped;
    const float elapsed = Clock::Time() - (isJump ? _jumpTime : _landingTime);
    const float duration = isJump ? _swayState.jumpDuration : _swayState.landingDuration;
    if (elapsed > duration) _jumpPhase = ArmsJumpPhase::NotStated;
    const float progress = duration > 0 ? elapsed / duration : 1;
    return isJump ? _swayState.jumpCurve.Evaluate(progress)
                  : _swayState.landingCurve.Evaluate(progress) *
                        _swayState.landingStrengthCurve.Evaluate(_landingStrength);
}

Vector3PairMessage ArmsAnimationController::SwayPose() const {
    const Vector3PairMessage &rest = _markerPoses[0], &run = _markerPoses[5];
    const Vector3PairMessage& side = _markerPoses[_yawSway > 0 ? 2 : 4];
    const Vector3PairMessage& height = _markerPoses[_pitchSway > 0 ? 3 : 1];
    const float yaw = std::abs(_yawSway), pitch = std::abs(_pitchSway);
    Vector3PairMessage pose;
    pose.Position = {Lerp(rest.Position.x, side.Position.x, yaw),
                     Lerp(rest.Position.y, height.Position.y, pitch),
                     Lerp(rest.Position.z, run.Position.z, _speedBlend)};
    pose.EulerAngles = {LerpAngle(rest.EulerAngles.x, height.EulerAngles.x, pitch),
                        LerpAngle(rest.EulerAngles.y, side.EulerAngles.y, yaw), rest.EulerAngles.z};
    return pose;
}

// --- Steps ---

void ArmsAnimationController::OnLateFrame() {
    Controller::OnLateFrame();
    if (!HasTeam()) return;
    if (_movement->GetCurrentState() != Movement::MovementStateId::Walk) {
        _isCounting = false;  // otherwise the arms would stay where the last step had them
    } else if (IsFps()) {
        CountFootsteps(_footstepTraceParameters.firstPersonCadenceCurve);
    } else if (_occludee->IsVisible()) {
        TraceFootsteps();
    } else {
        CountFootsteps(_footstepTraceParameters.thirdPersonCadenceCurve);
    }
}

void ArmsAnimationController::CountFootsteps(const Curve& cadence) {
    const float speed = _movement->HorizontalSpeed();
    const double now = Clock::Time();
    if (!_isCounting) {
        if (speed <= _footstepTraceParameters.minimumSpeed) return;
        _isCounting = true;
        _walkStart = now;
        _phaseA = 0;
        _phaseB = 0.5f;
    }
    const float advance = cadence.Evaluate(speed) * Clock::FrameTime();
    _bobFade = _armsAnimationParametres.bobFadeInCurve.Evaluate(float(now - _walkStart));
    _phaseA += advance;
    _phaseB += advance;
    NotifyFootsteps();
    if (speed < _footstepTraceParameters.minimumSpeed) _isCounting = false;
}

void ArmsAnimationController::NotifyFootsteps() {
    if (_phaseA > 1) {
        _phaseA -= 1;
        for (const auto& listener : _footstepListeners) listener->OnFootstepA();
    }
    if (_phaseB > 1) {
        _phaseB -= 1;
        for (const auto& listener : _footstepListeners) listener->OnFootstepB();
    }
}

void ArmsAnimationController::TraceFootsteps() {
    const float speed = _movement->HorizontalSpeed();
    TrackCycle(_bodyAnimation->GetArmsFloat(), speed);
    if (_traceState == FootstepTraceState::NotStated || _traceState == FootstepTraceState::Starting) {
        _phaseA = _phaseB = 0;
        return;
    }
    const float before = _phaseA;
    _phaseA += _footstepTraceParameters.catchUpCadenceCurve.Evaluate(speed) * Clock::FrameTime();
    if (_traceState == FootstepTraceState::InProgress) {
        _phaseA = MoveTowards(_phaseA, _lastCycle,
                              Clock::FrameTime() * _footstepTraceParameters.maximumCatchUpRate);
    }
    _phaseB += _phaseA - before;
    NotifyFootsteps();
}

void ArmsAnimationController::TrackCycle(float cycle, float speed) {
    _lastCycle = cycle;
    if (speed < _footstepTraceParameters.minimumSpeed) {
        _traceState = FootstepTraceState::NotStated;
        return;
    }
    switch (_traceState) {
        case FootstepTraceState::InProgress:
            if (cycle < _previousCycle) {
                _traceState = FootstepTraceState::InDeadzone;
                _deadZoneStart = Clock::Time();
            }
            _previousCycle = cycle;
            break;
        case FootstepTraceState::InDeadzone:
            if (Clock::Time() - _deadZoneStart > _footstepTraceParameters.deadZoneTime) {
                _traceState = FootstepTraceState::InProgress;
                _previousCycle = cycle;
            }
            break;
        case FootstepTraceState::NotStated:
            if (speed > _footstepTraceParameters.minimumSpeed) {
                _traceState = FootstepTraceState::Starting;
                _traceStart = cycle;
            }
            break;
        case FootstepTraceState::Starting:
            StartTrace(cycle);
            break;
    }
}

void ArmsAnimationController::StartTrace(float cycle) {
    if (cycle > _traceStart) {
        _traceState = FootstepTraceState::InProgress;
    } else {
        _traceState = FootstepTraceState::InDeadzone;
        _deadZoneStart = Clock::Time();
        _lastCycle = cycle = 0;
    }
    _phaseB = cycle < 0.5f ? cycle + 0.5f : cycle - 0.5f;
    _previousCycle = cycle;
    _phaseA = cycle;
}

}  // namespace Vornhelm::Tarnwick::Player::Arms

#include "tarnwick/player/aim/AimController.h"

#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/aim/AimPoseListener.h"
#include "tarnwick/player/aim/AngleMath.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/player/movement/CurveRegistry.h"
#include "tarnwick/player/movement/MovementController.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/animation/WeaponAnimationParameters.h"

namespace Vornhelm::Tarnwick::Player::Aim {

FIELDS(AimController::Settings, pivotStandPose, pivotCrouchPose, standCurve, crouchCurve, landCurve,
       translationCurve, translationDuration, resetCurves, directorInitialPose, headRestAngles,
       headTwistOffsets, spinePitchLimit, spineYawLimit)
FIELDS(AimController::Switches, spineBendDisabled)
FIELDS(AimController, _minPitch, _maxPitch, _aimPivot, _spineFpsDirector, _aimSettings, _switches,
       _headDirectiveAngles)

using Bone = Player::BipedMap::Bone;
using Movement::CurveRegistry;

// --- Set-up ---

void AimController::OnReset() {
    Controller::OnReset();
    for (const auto* const curve :
         {&_aimSettings.landCurve, &_aimSettings.standCurve, &_aimSettings.crouchCurve}) {
        CurveRegistry::Register(*curve);
    }
    for (const auto& curve : _aimSettings.resetCurves) CurveRegistry::Register(curve);
    _movement = GetComponent<Movement::MovementController>();
    _bodyAnimation = GetComponent<Animation::BodyAnimationController>();
    _listeners = GetComponents<AimPoseListener>();
}

void AimController::PrepareCharacterBipedMap(const Ref<Player::BipedMap>& map) {
    Controller::PrepareCharacterBipedMap(map);
    map->GetBone(Bone::Head)->SetLocalEulerAngles(_aimSettings.headRestAngles);
}

void AimController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
    _time = GetComponent<PlayerController>()->SimulationTime();
    _isHidden = _isCrouched = _hasWeapon = false;
    if (!_aimSettings.resetCurves.empty()) _stance.Play(_aimSettings.resetCurves.back().Id, 1, 0);

    _state = AimState();
    _state.BodyAngles.y = _state.AimAngles.y = GetTransform()->EulerAngles().y;
    _state.DirectorPose.Position = _aimSettings.directorInitialPose.Position;
    _state.DirectorPose.EulerAngles = _aimSettings.directorInitialPose.EulerAngles;
    _weaponPose = _targetPose = {_state.DirectorPose, _state.DirectorPose};
    _snapshot->Samples->ClearSamples();
    ApplyState();
}

void AimController::OnReturnToPool() {
    Controller::OnReturnToPool();
    _isPoseDue = false;
}

// --- Each frame ---

void AimController::ApplyInput(const AimInput& input, float deltaTime, float time) {
    AddSample();
    _time = time;

    float pitch = -_state.AimAngles.x + input.Delta.x;
    if (pitch < -180) pitch += 360;
    float yaw = _state.BodyAngles.y + input.Delta.y;
    if (yaw < -180) yaw += 360;
    _state.BodyAngles = {0, yaw, 0};
    _state.AimAngles = {-Clamp(pitch, _minPitch, _maxPitch), yaw, 0};

    UpdateBlends();
    ApplyState();
    _isPoseDue = true;
}

void AimController::AddSample() {
    FloatArrayParameterBuffer& samples = *_snapshot->Samples;
    samples.AddSample(_time);
    samples.SetValue(AimSnapshot::Pitch, _state.AimAngles.x);
    samples.SetValue(AimSnapshot::Yaw, _state.BodyAngles.y);
}

void AimController::ApplyState() {
    const auto eyes = _aimPivot->GetTransform();
    eyes->SetLocalPosition(Vector3::Lerp(_aimSettings.pivotCrouchPose.Position,
                                         _aimSettings.pivotStandPose.Position, _state.AngleBlend));
    eyes->SetLocalEulerAngles({_state.AimAngles.x, 0, 0});
    GetTransform()->SetEulerAngles(_state.BodyAngles);
}

std::shared_ptr<AimSnapshot> AimController::CreateSnapshot() {
    AddSample();
    _snapshot->State = _state;
    return _snapshot;
}

void AimController::SetSnapshot(const std::shared_ptr<AimSnapshot>& snapshot) {
    _time = snapshot->Time;
    if (_isHidden) return;
    _state = snapshot->State;
    ApplyState();
    _isPoseDue = true;
}

// --- How the weapon is held ---

void AimController::OnWeaponChanged(const Ref<Inventory::WeaponController>& weapon) {
    const auto& parameters = weapon->AnimationParameters();
    _targetPose = {parameters->weaponDirectorOnStand, parameters->weaponDirectorOnCrouch};
    // The first weapon of a life is in the player's hand at once.
    if (!std::exchange(_hasWeapon, true)) _weaponPose = _targetPose;
    _state.StandDirectorPose = _weaponPose.standing;
    _state.CrouchDirectorPose = _weaponPose.crouched;
    _weaponTime = _time;
}

void AimController::SetCrouched(bool isCrouched) {
    if (isCrouched == _isCrouched) return;
    _isCrouched = isCrouched;
    const auto& curve = isCrouched ? _aimSettings.crouchCurve : _aimSettings.standCurve;
    _stance.StartBlend(curve.Duration, curve, _state.AngleBlend, _time);
}

void AimController::UpdateBlends() {
    const float progress =
        _aimSettings.translationCurve.Evaluate((_time - _weaponTime) / _aimSettings.translationDuration);
    _state.TranslationBlend = progress;
    _weaponPose.standing = AngleMath::LerpPose(_state.StandDirectorPose, _targetPose.standing, progress);
    _weaponPose.crouched = AngleMath::LerpPose(_state.CrouchDirectorPose, _targetPose.crouched, progress);

    // Bent knees after a jump lower the weapon.
    const Movement::MovementMath& movement = _movement->Math();
    const float knees = 1 + std::min(movement.airWeight.Current, 0.f) * 2 / 3;
    const float height = (std::min(movement.stanceWeight.Current, knees) + 1) / 2;
    _state.DirectorPose = AngleMath::LerpPose(_weaponPose.crouched, _weaponPose.standing, height);
    _bodyAnimation->SetAimValue(1 - height);
    _state.AngleBlend = _stance.Evaluate(_time);
}

// --- The bones, after the animator has written them ---

void AimController::OnAnimatorLateFrame() {
    if (!std::exchange(_isPoseDue, false)) return;
    if (IsFps()) {
        PoseFirstPerson();
    } else {
        PoseThirdPerson();
    }
}

void AimController::PoseFirstPerson() {
    const auto spine = BipedMap()->GetBone(Bone::Spine2);
    spine->SetPosition(_spineFpsDirector->Position());
    spine->SetRotation(_spineFpsDirector->Rotation());
    for (const auto& listener : _listeners) listener->OnAimApplied();
    _firstPersonPoseTime = _time;
}

void AimController::PoseThirdPerson() {
    const auto spine2 = BipedMap()->GetBone(Bone::Spine2);
    const Quaternion weapon = Quaternion::Euler(_state.DirectorPose.EulerAngles);
    if (!_switches.spineBendDisabled) BendSpine(BipedMap()->GetBone(Bone::Spine1), spine2, weapon);
    for (const auto& listener : _listeners) listener->OnAimUpdated();
    _thirdPersonPoseTime = _time;
    TurnHead(spine2->Rotation() * weapon);
}

/// Turns the weapon, which moves with the upper bone, to where the player looks.
void AimController::BendSpine(const Ref<Transform>& spine1, const Ref<Transform>& spine2,
                              const Quaternion& weapon) {
    Quaternion lower = spine1->Rotation(), upper = spine2->Rotation();
    // The lower bone takes its share of a turn and carries the upper one along, which does the rest.
    const auto turn = [&](float angle, const Vector3& axis, float lowerShare) {
        lower = Quaternion::AngleAxis(angle * lowerShare, axis) * lower;
        upper = Quaternion::AngleAxis(angle, axis) * upper;
    };
    const Vector3 eyes = _aimPivot->GetTransform()->EulerAngles();
    const Vector3 hips = BipedMap()->GetTransform()->EulerAngles();
    const Vector3 held = (upper * weapon).EulerAngles();
    const auto way = [&](float Vector3::*axis, float limit) {
        return AngleMath::ShortestDelta(hips.*axis, held.*axis) +
               Clamp(AngleMath::ShortestDelta(eyes.*axis, hips.*axis), -limit, limit);
    };
    turn(way(&Vector3::y, _aimSettings.spineYawLimit), GetTransform()->Up(), 0.5f);
    const Quaternion sight = Quaternion::LookRotation(upper * weapon * Vector3::Forward);
    turn(way(&Vector3::x, _aimSettings.spinePitchLimit), sight * Vector3::Right, 0.5f);

    const Quaternion tilted = upper * weapon;
    _state.TwistAngle = AngleMath::ShortestDelta(0, tilted.EulerAngles().z);
    turn(_state.TwistAngle, tilted * Vector3::Forward, 0.8f);
    spine1->SetRotation(lower);
    spine2->SetRotation(upper);
}

/// Turns the face to where the weapon points.
void AimController::TurnHead(const Quaternion& sight) {
    const auto head = BipedMap()->GetBone(Bone::Head);
    const Quaternion face = Quaternion::Euler(_headDirectiveAngles);
    const Quaternion axes = Quaternion::LookRotation(sight * Vector3::Forward);
    const Vector3 target = sight.EulerAngles();
    Quaternion rotation = head->Rotation();
    const auto turn = [&](float Vector3::*angle, const Vector3& axis) {
        const float way = AngleMath::ShortestDelta(target.*angle, (rotation * face).EulerAngles().*angle);
        rotation = Quaternion::AngleAxis(way + _aimSettings.headTwistOffsets.*angle, axis) * rotation;
    };
    turn(&Vector3::y, GetTransform()->Up());
    turn(&Vector3::x, axes * Vector3::Right);
    turn(&Vector3::z, axes * Vector3::Forward);
    head->SetRotation(rotation);
}

// --- Queries ---

bool AimController::IsFirstPersonPoseAt(float time) const {
    return std::abs(time - _firstPersonPoseTime) < 0.00001f;
}
bool AimController::IsThirdPersonPoseAt(float time) const {
    return std::abs(time - _thirdPersonPoseTime) < 0.00001f;
}

}  // namespace Vornhelm::Tarnwick::Player::Aim

#include "tarnwick/player/camera/PlayerFPSCamera.h"

#include "engine/drawing/Camera.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/scene/Clock.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/aim/AngleMath.h"
#include "tarnwick/player/animation/ArmsAnimationController.h"
#include "tarnwick/player/movement/MovementController.h"
#include "tarnwick/settings/GameSettingsStore.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/gun/GunController.h"
#include "tarnwick/weapons/gun/GunRecoil.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(PlayerFPSCamera)

using Inventory::Gun::GunController;
using Inventory::Weapon::GunSightViewParameters;

static constexpr float MetresPerCentimetre = 0.01f;  // for shaking, lag and kicks

void PlayerFPSCamera::Bind(const Ref<PlayerController>& player, const Ref<Transform>& holder) {
    if (_player) Unbind();
    _player = player;
    GetObject()->SetActive(true);
    GetTransform()->SetParent(holder, false);
    GetTransform()->SetLocalPosition(Vector3::Zero);
    GetTransform()->SetLocalRotation(Quaternion::Identity);
    _lastShotCount = -1;
    _formerAngles = GetTransform()->EulerAngles();
    SetEnabled(true);
}

void PlayerFPSCamera::Unbind() {
    GetTransform()->SetParent(nullptr);
    GetObject()->SetActive(false);
    SetEnabled(false);
    if (_player) _player->ClearFpsCamera();
    _player = nullptr;
}

float PlayerFPSCamera::DefaultFieldOfView() {
    return Settings::GameSettingsStore::Instance().FieldOfView();
}

void PlayerFPSCamera::EachFrame() {
    const Ref<Transform> transform = GetTransform();
    const auto weapon = _player ? _player->WeaponryController()->CurrentWeapon() : nullptr;
    Vector3PairMessage rest;
    if (_player && weapon) rest = _player->ArmsController()->GetArmsOffset();
    const auto gun = weapon.As<GunController>();
    if (gun && gun->GunParameters().GetSightType() == Inventory::Gun::SightType::CollimatorSight) {
        return ShowThroughSight(*gun, rest);
    }
    transform->SetLocalPosition(rest.Position);
    transform->SetLocalEulerAngles(rest.EulerAngles);
    GetComponent<Camera>()->SetFieldOfView(DefaultFieldOfView());
}

void PlayerFPSCamera::ShowThroughSight(const GunController& gun, const Vector3PairMessage& rest) {
    const GunSightViewParameters& view = gun.GunParameters().SightViewParameters();
    const Vector3 offset = Shake(view) + Kick(view, gun) + TurningLag(view);
    const bool isLeaving = gun.Recoil().Phase() == Inventory::Gun::SightPhase::Default;
    const float progress = isLeaving ? 1 - gun.Recoil().Amount() : gun.Recoil().Amount();
    float place = view._cameraTRNearingCurve.Evaluate(progress);
    float zoom = view._cameraFOVNearingCurve.Evaluate(progress);
    if (isLeaving) {
        place = 1 - place;
        zoom = 1 - zoom;
    }
    const Vector3PairMessage& sight = view._cameraNrearedTR;
    GetTransform()->SetLocalPosition(Vector3::Lerp(rest.Position, sight.Position + offset, place));
    GetTransform()->SetLocalEulerAngles(Vector3::Lerp(rest.EulerAngles, sight.EulerAngles, place));
    GetComponent<Camera>()->SetFieldOfView(Lerp(view._defaultFOV, view._aimingFOV, zoom));
}

Vector3 PlayerFPSCamera::Shake(const GunSightViewParameters& view) {
    const float speed = _player->MovementController()->HorizontalSpeed();
    const float strength = -view._shakeAnimationMultCurve.Evaluate(speed) * MetresPerCentimetre;
    _shakePhase += view._shakeAnimationSpeedCurve.Evaluate(speed) * Clock::FrameTime();
    _shakePhase -= std::floor(_shakePhase);
    const Vector3 target(view._xAxisShakeAnimationCurve.Evaluate(_shakePhase) * strength,
                         view._yAxisShakeAnimationCurve.Evaluate(_shakePhase) * strength, 0);
    return _shake = Vector3::Lerp(_shake, target, Clock::FrameTime() * 15);
}

Vector3 PlayerFPSCamera::Kick(const GunSightViewParameters& view, const GunController& gun) {
    if (gun.ShotCount() != _lastShotCount) {
        _formerKick = _kick;
        _kick = {Random::Shared().Float(-1, 1), Random::Shared().Float(-1, 1)};
        _lastShotCount = gun.ShotCount();
    }
    const float since = gun.SnapshotTime() - gun.LastShotTime();
    const auto kick = [&](const Vector2& direction) {
        return Vector3(view._xAxisShotAnimationCurve.Evaluate(since) * direction.x,
                       view._yAxisShotAnimationCurve.Evaluate(since) * direction.y,
                       view._zAxisShotAnimationCurve.Evaluate(since));
    };
    const float part = view._transitionDuration > 0 ? since / view._transitionDuration : 1;
    return Vector3::Lerp(kick(_formerKick), kick(_kick), part) * MetresPerCentimetre;
}

Vector3 PlayerFPSCamera::TurningLag(const GunSightViewParameters& view) {
    const float elapsed = Clock::FrameTime();
    const Vector3 angles = GetTransform()->EulerAngles();
    const Vector3 turn = Aim::AngleMath::ShortestDeltas(angles, _formerAngles);
    _formerAngles = angles;
    if (elapsed <= 0) return _turnLag;
    const auto lag = [&](float degrees) {
        const float amount =
            view._rotationDeviationCurve.Evaluate(std::abs(degrees / elapsed) / 360) * MetresPerCentimetre;
        return degrees < 0 ? -amount : amount;
    };
    return _turnLag = Vector3::Lerp(_turnLag, {lag(turn.y), -lag(turn.x), 0}, elapsed * 20);
}

}  // namespace Vornhelm::Tarnwick::Player

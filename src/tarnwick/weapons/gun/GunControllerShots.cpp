#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "tarnwick/effects/BulletTraceEmitter.h"
#include "tarnwick/effects/MuzzleFlashEmitter.h"
#include "tarnwick/effects/SurfaceImpactsEmitter.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/aim/AimController.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/player/camera/PlayerFPSCamera.h"
#include "tarnwick/player/camera/PlayerMainCamera.h"
#include "tarnwick/player/hit/HitCaster.h"
#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/player/movement/MovementController.h"
#include "tarnwick/weapons/gun/GunController.h"
#include "tarnwick/weapons/gun/GunRecoil.h"
#include "tarnwick/weapons/gun/GunSnapshot.h"
#include "tarnwick/weapons/gun/RecoilModel.h"

/// Where a gun's bullets go, and what players see of them.
namespace Vornhelm::Tarnwick::Inventory::Gun {

using Player::Hit::HitCaster;
using Player::Hit::HitCastResult;

static constexpr float Easing = 20;            // the rate at which the accuracy adapts, per second
static constexpr size_t MaxPendingShots = 10;  // shots waiting to be shown

// --- Spread ---

void GunController::UpdateAccuracy() {
    const auto& parameters = *_gunParameters;
    const auto movement = Owner()->MovementController();
    const bool isStanding = movement->Math().stanceWeight.Current > 0.5f;
    float recoil = 1, accuracy = 1;
    if (IsCollimatorView()) {
        recoil = isStanding ? parameters.RecoilAimMult() : parameters.RecoilAimMultOnCrouch();
        accuracy = isStanding ? parameters.AccuracyAimMult() : parameters.AccuracyAimMultOnCrouch();
    } else if (!isStanding) {
        recoil = parameters.RecoilMultOnCrouch();
        accuracy = parameters.AccuracyMultOnCrouch();
    }
    const float part = SnapshotInterval() * Easing;
    _recoilMultiplier = Lerp(_recoilMultiplier, recoil, part);
    _accuracyMultiplier = Lerp(_accuracyMultiplier, accuracy, part);

    const float speed = movement->GetVelocity().Length();
    if (parameters.GetSightType() == SightType::Default || State() != GunAimState::NotAiming) {
        _dispersion =
            Lerp(_dispersion, parameters.AccuracyAdditiveCurve().Evaluate(speed) * _accuracyMultiplier, part);
    } else {
        _dispersion = parameters.AdditiveNoAimDispertionCurve().Evaluate(speed);
        if (parameters.GetSightType() == SightType::CollimatorSight) _dispersion *= _accuracyMultiplier;
    }
}

void GunController::ApplySpread(SpreadSample& sample) const {
    const bool isShell = _gunParameters->GetAmmunitionType() == AmmunitionType::ShotgunShell;
    const float angle = Random::Shared().Float(0, 360) * DegreesToRadians;
    const float radius =
        Random::Shared().Float() * (_accuracyMultiplier * (isShell ? 0 : sample.SpreadAngle) + _dispersion);
    sample.RecoilPitch = _recoilMultiplier * sample.RecoilPitch - std::sin(angle) * radius;
    sample.RecoilYaw = _recoilMultiplier * sample.RecoilYaw + std::cos(angle) * radius;
}

// --- The owner's bullets ---

std::vector<Vector3> GunController::MakeDirections(const SpreadSample& sample, const Transform& eye) const {
    const Vector3 right = eye.Right(), up = eye.Up();
    const auto turned = [&](const Vector3& direction, float pitch, float yaw) {
        return Quaternion::AngleAxis(-pitch, right) * (Quaternion::AngleAxis(yaw, up) * direction);
    };
    const Vector3 centre = turned(eye.Forward(), sample.RecoilPitch, sample.RecoilYaw);
    if (_gunParameters->GetAmmunitionType() == AmmunitionType::Cartridge) return {centre};

    std::vector<Vector3> pellets;
    const float scale = sample.SpreadAngle * _accuracyMultiplier;
    float inner = 0;
    for (const PelletRing& ring : _gunParameters->ShotgunShellParameters().Rings) {
        const float sector = 360.0f / float(std::max(ring.Count, 1));
        for (int i = 0; i < ring.Count; i++) {
            const float radius = Random::Shared().Float(inner, ring.Angle) * scale;
            const float angle =
                Random::Shared().Float(float(i) * sector, float(i + 1) * sector) * DegreesToRadians;
            pellets.push_back(turned(centre, -std::sin(angle) * radius, std::cos(angle) * radius));
        }
        inner = ring.Angle;
    }
    return pellets;
}

std::vector<ShotMessage> GunController::CastBullets(const SpreadSample& sample) {
    const Ref<Transform>& eye = Owner()->MainCameraHolder();
    eye->SetLocalRotation(Quaternion::Identity);  // without the last shot's recoil
    const Vector3 origin = eye->Position();
    const std::vector<Vector3> directions = MakeDirections(sample, *eye);
    const Player::Hit::DamageModel model(float(_gunParameters->PenetrationPower()),
                                         _gunParameters->ArmorPenetration(), _gunParameters->Impulse(),
                                         _gunParameters->Damage());
    std::vector<ShotMessage> shots;
    for (const Vector3& direction : directions) {
        const HitCastResult result = HitCaster::CastHit(origin, direction, model);
        ApplyPlayerHits(directions.front(), result);
        EmitSurfaceImpacts(result.SurfaceHits);
        QueueTrace(_muzzle->Position(), result.End);
        shots.push_back({result.Origin, result.End, result.SurfaceHits, _recoilModel->ToMessage()});
    }
    return shots;
}

void GunController::ApplyPlayerHits(const Vector3& direction, const HitCastResult& result) {
    for (const auto& [victim, bones] : result.BoneHits) {
        Player::Hit::HitData hit;
        hit.Position = victim->CachedTransform()->Position();
        hit.Direction = direction;
        hit.WeaponId = Id();
        hit.SkinId = SkinId();
        hit.BoneHits = bones;
        victim->Hit(hit, Owner()->HitController());
    }
}

// --- Effects ---

void GunController::EmitSurfaceImpacts(const std::vector<Player::Hit::SurfaceHit>& hits) const {
    if (!hits.empty()) Effects::SurfaceImpactsEmitter::Instance()->Emit(Id(), hits, ViewMode());
}

void GunController::EmitMuzzleFlash() const {
    if (!IsVisible()) return;
    Effects::MuzzleFlashEmitter::Instance()->Emit(_gunParameters->GetMuzzleFlashType(), _muzzle->Position(),
                                                  _muzzle->Forward(), IsFirstPerson());
}

Vector3 GunController::TraceStart(const Vector3& fallback) const {
    const auto& eyes = Owner()->MainCamera();
    const auto& arms = Owner()->FpsCamera();
    if (IsFirstPerson() && eyes && arms) {
        // The arms have their own camera, so find the point where the player sees the muzzle.
        Vector3 place = arms->GetComponent<Camera>()->WorldToViewport(_muzzle->Position());
        place.z = 0.5f;
        return eyes->Camera()->ViewportToWorld(place);
    }
    return IsOwnerVisible() ? _muzzle->Position() : fallback;
}

void GunController::QueueTrace(const Vector3& start, const Vector3& end) {
    _pendingEffects.push_back([this, start, end] {
        Effects::BulletTraceEmitter::Instance()->Emit(TraceStart(start), end,
                                                      _gunParameters->GetBulletTraceType(), !IsFirstPerson(),
                                                      IsCollimatorView());
    });
}

void GunController::ApplyCameraRecoil() {
    if (IsFirstPerson()) {
        const Ref<Transform>& eye = Owner()->MainCameraHolder();
        SpreadSample sample = _recoilModel->Evaluate(Now());
        sample.RecoilPitch *= _recoilMultiplier;
        sample.RecoilYaw *= _recoilMultiplier;
        _crosshair = {sample.SpreadAngle + _dispersion, std::max(sample.RecoilPitch, sample.RecoilYaw)};
        const float kick = _gunParameters->RecoilParameters()._cameraKick;
        eye->SetLocalPosition(Vector3::Zero);
        eye->SetLocalEulerAngles({-sample.RecoilPitch * kick, sample.RecoilYaw * kick, 0});
    }
    RunPendingEffects();
}
void GunController::RunPendingEffects() {
    for (const Action<>& effect : std::exchange(_pendingEffects, {})) effect();
}

// --- Other players' guns ---

void GunController::SetSnapshot(const WeaponSnapshotRef& snapshot) {
    const auto gun = std::dynamic_pointer_cast<GunSnapshot>(snapshot);
    if (!gun) throw InvalidCastError("the snapshot of " + Name() + " is not a gun's");
    WeaponController::SetSnapshot(snapshot);
    AddEvents(*gun);
    SetMagazineAmmo(gun->Magazine);
    SetReserveAmmo(gun->Reserve);
    _gunState.Current = gun->GunState;
    _gunState.ChangeTime = gun->GunStateTime;
    _aimState.Current = gun->GunAimState;
    _aimState.ChangeTime = gun->GunAimStateTime;

    // Traces start at the muzzle, which is only in the right place once the player's current aim has been
    // applied.
    const auto aim = Owner()->AimController();
    const bool isInPlace =
        IsFirstPerson() ? aim->IsFirstPersonPoseAt(Now()) : aim->IsThirdPersonPoseAt(Now());
    if (isInPlace || !IsOwnerVisible()) return ReplayShots();
    const Action<> replay(this, &GunController::ReplayShots);
    IsFirstPerson() ? SetPendingFirstPersonAction(replay) : SetPendingThirdPersonAction(replay);
}

void GunController::AddEvents(const WeaponSnapshot& snapshot) {
    for (const ShotBatch& shot : *dynamic_cast<const GunSnapshot&>(snapshot).Shots) {
        if (shot.Time <= _lastReceivedTime) continue;  // already received: snapshots repeat shots
        _lastReceivedTime = shot.Time;
        _receivedShots.push_back(shot);
    }
    if (_receivedShots.size() > MaxPendingShots) {
        _receivedShots.erase(_receivedShots.begin(), _receivedShots.end() - MaxPendingShots);
    }
}

bool GunController::ShowShots(float end) {
    const auto later =
        std::ranges::find_if(_receivedShots, [=](const ShotBatch& batch) { return batch.Time >= end; });
    const std::vector<ShotBatch> fired(_receivedShots.begin(), later);
    _receivedShots.erase(_receivedShots.begin(), later);
    if (fired.empty()) return false;
    for (const ShotBatch& batch : fired) {
        for (const ShotMessage& shot : batch.Shots) {
            _shotCount++;
            _recoilModel->Apply(shot.Spread);
            EmitSurfaceImpacts(shot.SurfaceHits);
            QueueTrace(shot.Origin, shot.End);
        }
        _lastShotTime = batch.Time;
    }
    EmitMuzzleFlash();
    PlayShotSound();
    return true;
}

void GunController::ReplayShots() {
    if (ShowShots(Now())) {
        BodyAnimation()->SetActionIndexWhenVisible(Id());
        BodyAnimation()->RestartActionTrigger();
    } else {
        StopShotSound();
    }
    UpdateAccuracy();
    UpdateSight(false);
    ApplyCameraRecoil();
}

}  // namespace Vornhelm::Tarnwick::Inventory::Gun

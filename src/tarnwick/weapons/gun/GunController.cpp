#include "tarnwick/weapons/gun/GunController.h"

#include <limits>

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/weapons/animation/WeaponAnimationController.h"
#include "tarnwick/weapons/gun/GunRecoil.h"
#include "tarnwick/weapons/gun/GunSnapshot.h"
#include "tarnwick/weapons/gun/GunSoundController.h"
#include "tarnwick/weapons/gun/RecoilModel.h"
#include "tarnwick/weapons/model/WeaponLodGroup.h"
#include "tarnwick/weapons/model/WeaponManager.h"
#include "tarnwick/weapons/model/WeaponMap.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

FIELDS(GunController)

// For how many seconds an animation is requested again if the arms do not show it.
static constexpr float AnimationWindow = 0.5f;

GunController::GunController() = default;
GunController::~GunController() = default;

// --- Set-up ---

void GunController::Setup(const WeaponAssets& assets) {
    _gunParameters = assets.Parameters().As<Gun::GunParameters>();
    if (!_gunParameters) throw InvalidCastError(assets.Parameters()->Name() + " is not a gun");
    WeaponController::Setup(assets);
    _sound = ComponentExtensions::GetRequiredComponent<GunSoundController>(GetObject());
    _shotInterval = 60.0f / float(_gunParameters->FireRate());
    _recoil = std::make_unique<GunRecoil>();
    if (const Ref<SceneObject> muzzle = WeaponMap()->MuzzlePoint()) {
        _muzzle = muzzle->GetTransform();
    } else {
        Log::Of<GunController>().Error(Name() + " has no MuzzlePoint");
        _muzzle = GetTransform();
    }
}

void GunController::Initialize(InventoryItemId skinId) {
    WeaponController::Initialize(skinId);
    _magazineAmmo = _gunParameters->Ammunition().GetMagazineCapacity();
    _reserveAmmo = _gunParameters->Ammunition().GetCapacity();
    _recoilModel = std::make_unique<RecoilModel>(*_gunParameters);
    _lastShotTime = 0;
    _lastReceivedTime = -1;
    _aimState.SetState(GunAimState::NotAiming, Now());
    _accuracyMultiplier = _recoilMultiplier = 1;
    _shotCount = 0;
}

void GunController::Bind(const Ref<Player::PlayerController>& player) {
    WeaponController::Bind(player);
    AttachToHand();
}

void GunController::OnReturnToPool() {
    EndBurst();
    WeaponController::OnReturnToPool();
}

// --- Ammunition ---

std::int16_t GunController::ReserveAmmo() const {
    return _fixedReserve ? _gunParameters->Ammunition().GetCapacity() : _reserveAmmo;
}
void GunController::SetReserveAmmo(std::int16_t rounds) {
    if (!_fixedReserve) _reserveAmmo = rounds;
}

// --- State ---

bool GunController::IsCollimatorView() const {
    return _gunParameters->GetSightType() == SightType::CollimatorSight && State() != GunAimState::NotAiming;
}
float GunController::ScopeValue() const {
    return _recoilModel ? _recoilModel->Progress() : 0;
}

void GunController::Take(float time) {
    WeaponController::Take(time);
    _gunState.SetState(GunState::TryToSwitch, Now());
    ResetSight();
}

void GunController::Put() {
    EndBurst();
    WeaponController::Put();
    SetScopeUp(false);
}

/// Clears the burst, so that nothing is left of it when the gun is taken in hand again.
void GunController::EndBurst() {
    // Other players' last shots must be seen and heard even if they change weapons or die right afterwards.
    ShowShots(std::numeric_limits<float>::infinity());
    RunPendingEffects();
    StopShotSound();
    _isTriggerPulled = false;
    _outgoingShots.clear();
    _lastSentShots.clear();
}

void GunController::SetState(const WeaponStateFlags& flags, float deltaTime, float time) {
    WeaponController::SetState(flags, deltaTime, time);
    UpdateAccuracy();
    UpdateGunState();
    UpdateSight(true);
    BodyAnimation()->SetWeaponAnimationValue(AnimationController()->GetRecoilValue(Now()));

    const bool isInBurst = flags.FireHeld && _magazineAmmo > 0;  // including the last round
    const bool wasTriggerPulled = std::exchange(_isTriggerPulled, flags.FireHeld);
    // Shots that are due in the step in which the trigger is released are still fired.
    if ((flags.FireHeld || wasTriggerPulled) && CanFire()) Fire(wasTriggerPulled);
    if (flags.ReloadPressed && CanReload()) _gunState.SetState(GunState::PreReload, Now());
    if (!isInBurst || _gunState.Current != GunState::Ready) StopShotSound();
    ApplyCameraRecoil();
}

void GunController::UpdateGunState() {
    if (_gunState.Current == GunState::PreReload && Now() - _lastShotTime > _gunParameters->PreReloadTime()) {
        StartReload();
    }
    if (_gunState.Current == GunState::Reloading) {
        return _gunParameters->GetReloadType() == ReloadType::Magazine ? UpdateMagazineReload()
                                                                       : UpdateRoundReload();
    }
    if (_gunState.Current == GunState::TryToSwitch) {
        return _gunState.SetState(GunState::Switching, _gunState.ChangeTime);  // still the time of Take
    }
    if (_gunState.Current == GunState::Switching) {
        const float elapsed = Now() - _gunState.ChangeTime;
        if (elapsed > _gunParameters->TakeDuration()) {
            _gunState.SetState(GunState::Ready, Now());
        } else if (elapsed < AnimationWindow && !BodyAnimation()->IsLayerOneState(ParametersName())) {
            BodyAnimation()->SetActionIndex(Id());
        }
    }
    if (_gunState.Current == GunState::Ready && _magazineAmmo <= 0 && ReserveAmmo() >= 1) {
        if (IsCollimatorView()) return StartReload();
        _gunState.SetState(GunState::PreReload, Now());
    }
}

void GunController::StartReload() {
    _roundsStarted = 1;
    _roundPending = true;
    BodyAnimation()->TriggerReload();
    _gunState.SetState(GunState::Reloading, Now());
}

void GunController::UpdateMagazineReload() {
    const float elapsed = Now() - _gunState.ChangeTime;
    if (elapsed > _gunParameters->ReloadDuration()) {
        _gunState.SetState(GunState::Ready, Now());
    } else if (elapsed < AnimationWindow && !BodyAnimation()->IsLayerOneReloadState(ParametersName())) {
        BodyAnimation()->SetActionIndexWhenVisible(Id());
        BodyAnimation()->TriggerReload();
    }
    if (elapsed <= _gunParameters->MagazineInsertTime()) return;
    // The remaining rounds go back to the reserve first. Repeating this in the next step changes nothing.
    const int capacity = _gunParameters->Ammunition().GetMagazineCapacity();
    const int all = _fixedReserve ? ReserveAmmo() : ReserveAmmo() + _magazineAmmo;
    _magazineAmmo = std::int16_t(std::min(all, capacity));
    SetReserveAmmo(std::int16_t(all - _magazineAmmo));
}

void GunController::UpdateRoundReload() {
    const float elapsed = Now() - _gunState.ChangeTime - _gunParameters->ReloadStartOffset() -
                          _roundsStarted * _gunParameters->RoundInsertDuration();
    if (elapsed > _gunParameters->RoundInsertOffset() && _roundPending) {
        _magazineAmmo++;
        SetReserveAmmo(std::int16_t(ReserveAmmo() - 1));
        _roundPending = false;
        if (ReserveAmmo() <= 0 || _magazineAmmo >= _gunParameters->Ammunition().GetMagazineCapacity()) {
            _gunState.SetState(GunState::Ready, Now());
            return BodyAnimation()->FinishReload();
        }
    }
    if (elapsed > 0) {
        _roundsStarted++;
        _roundPending = true;
        BodyAnimation()->InsertRound();
    }
}

bool GunController::CanReload() const {
    const bool isSightMoving = _gunParameters->GetSightType() == SightType::CollimatorSight &&
                               State() != GunAimState::Aiming && State() != GunAimState::NotAiming;
    return _gunState.Current == GunState::Ready && ReserveAmmo() >= 1 && !isSightMoving &&
           _magazineAmmo < _gunParameters->Ammunition().GetMagazineCapacity();
}

bool GunController::CanFire() {
    if (Now() < _lastShotTime) throw InvalidOperationError("the clock of " + Name() + " runs backwards");
    if (!IsIntervalOver()) return false;
    if (_gunParameters->GetReloadType() == ReloadType::Magazine) return _gunState.Current == GunState::Ready;
    // Guns that are loaded round by round can fire while being reloaded or drawn, which interrupts that.
    if (_magazineAmmo < 1) return false;
    if (_gunState.Current != GunState::Ready) _gunState.SetState(GunState::Ready, Now());
    return true;
}

void GunController::Fire(bool wasTriggerPulled) {
    if (_magazineAmmo < 1) return;
    _shotCount++;
    _magazineAmmo--;
    // Holding the trigger keeps an even rhythm, although steps do not end when shots are due.
    _lastShotTime = wasTriggerPulled ? TimeInStep(_lastShotTime + _shotInterval) : Now();

    SpreadSample sample = _recoilModel->AddShot(_lastShotTime);
    ApplySpread(sample);
    std::vector<ShotMessage> shots = CastBullets(sample);
    EmitMuzzleFlash();
    WeaponManager::Instance()->RaiseShotFired(this);
    PlayShotSound();
    AnimationController()->RegisterShot(Now());
    if (!IsCollimatorView()) BodyAnimation()->RestartActionTrigger();
    _outgoingShots.push_back({_lastShotTime, std::move(shots)});
}

void GunController::PlayShotSound() {
    if (!AnimationParameters()->EventAudio) return;
    const int low = _gunParameters->Ammunition().GetMagazineCapacity() / 4;
    _sound->PlayShot(IsFirstPerson() && _magazineAmmo <= low);
}
void GunController::StopShotSound() {
    if (AnimationParameters()->EventAudio) _sound->StopShot();
}

// --- Looks ---

void GunController::SyncAnimation() {
    WeaponController::SyncAnimation();
    // At rest, no part moves.
    if (BodyAnimation()->IsInLayerOneBaseState(ParametersName())) {
        LodGroup()->Combine();
    } else {
        LodGroup()->Separate();
    }
}

// --- Synchronization ---

WeaponSnapshotRef GunController::CreateSnapshot() {
    auto snapshot = std::make_shared<GunSnapshot>();
    // Repeat the shots of the last snapshot, as it may have been lost.
    auto shots = std::make_shared<std::vector<ShotBatch>>(std::exchange(_lastSentShots, _outgoingShots));
    std::ranges::move(std::exchange(_outgoingShots, {}), std::back_inserter(*shots));
    snapshot->Shots = shots;
    snapshot->Magazine = _magazineAmmo;
    snapshot->Reserve = ReserveAmmo();
    snapshot->GunState = _gunState.Current;
    snapshot->GunStateTime = _gunState.ChangeTime;
    snapshot->GunAimState = _aimState.Current;
    snapshot->GunAimStateTime = _aimState.ChangeTime;
    return snapshot;
}

}  // namespace Vornhelm::Tarnwick::Inventory::Gun

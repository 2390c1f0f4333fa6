#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/weapons/gun/GunController.h"
#include "tarnwick/weapons/gun/GunRecoil.h"
#include "tarnwick/weapons/gun/GunSnapshot.h"
#include "tarnwick/weapons/gun/GunSoundController.h"
#include "tarnwick/weapons/gun/RecoilModel.h"
#include "tarnwick/weapons/model/WeaponMap.h"

/// Aiming with a gun's sight. The owner's client controls the state. Other clients receive it with the
/// snapshots, but lower a scope by themselves while the rifle is not ready.
namespace Vornhelm::Tarnwick::Inventory::Gun {

void GunController::UpdateSight(bool isOwner) {
    if (_gunParameters->GetSightType() == SightType::SniperScope) UpdateScope(isOwner);
    if (_gunParameters->GetSightType() == SightType::CollimatorSight) UpdateCollimator(isOwner);
}

void GunController::ResetSight() {
    if (_gunParameters->GetSightType() == SightType::Default) return;
    _aimState.SetState(GunAimState::NotAiming, Now());
    if (_gunParameters->GetSightType() == SightType::SniperScope) return SetScopeUp(false);
    ShowPart(WeaponPart::SightLense, true);
    ShowPart(WeaponPart::SightReticle, false);
    ShowPart(WeaponPart::Sight, true);
}

void GunController::ShowPart(WeaponPart part, bool isShown) const {
    if (const Ref<SceneObject> object = WeaponMap()->GetPart(part)) object->SetActive(isShown);
}

// --- Sniper rifles: the scope is raised at once, and lowered while the rifle is not ready ---

void GunController::UpdateScope(bool isOwner) {
    const bool isReady = _gunState.Current == GunState::Ready && IsIntervalOver();
    const bool isPressed = isOwner && StateFlags().AimPressed;
    switch (State()) {
        case GunAimState::Aiming:
            SetScopeUp(true);
            if (isPressed) _aimState.SetState(GunAimState::NotAiming, Now());
            if (!isReady) _aimState.SetState(GunAimState::AimingReload, Now());
            break;
        case GunAimState::AimingReload:
            SetScopeUp(false);
            if (isOwner && isReady) _aimState.SetState(GunAimState::Aiming, Now());
            break;
        case GunAimState::NotAiming:
            SetScopeUp(false);
            if (isPressed && isReady) _aimState.SetState(GunAimState::Aiming, Now());
            break;
        default:
            break;
    }
}

/// Hides the arms and the rifle while the scope is up. Every call does so again, because a spectator may have
/// just switched to this player. They are only shown at the moment when the scope is lowered: later, they may
/// be hidden because another weapon is being drawn.
void GunController::SetScopeUp(bool isUp) {
    const auto& holder = Owner()->FpsCameraHolder();
    if (holder && (isUp || _isScopeUp)) holder->SetActive(!isUp);
    _isScopeUp = isUp;
    isUp ? _sound->PlaySightIn() : _sound->PlaySightOut();
}

// --- Collimator sights: they move to the eye ---

void GunController::HideSight(float progress) {
    const auto& view = _gunParameters->SightViewParameters();
    if (progress > view._sightDisbleNT) ShowPart(WeaponPart::Sight, false);
    if (progress > view._sightLenseDisbleNT) ShowPart(WeaponPart::SightLense, false);
    if (progress > std::min(view._sightDisbleNT, view._sightLenseDisbleNT)) _sound->PlaySightIn();
}

void GunController::ShowSight(float progress) {
    const auto& view = _gunParameters->SightViewParameters();
    if (progress > view._sightEnableNT) ShowPart(WeaponPart::Sight, true);
    if (progress > view._sightLenseEnableNT) ShowPart(WeaponPart::SightLense, true);
    if (progress > std::min(view._sightEnableNT, view._sightLenseEnableNT)) _sound->PlaySightOut();
}

void GunController::UpdateCollimator(bool isOwner) {
    const auto& view = _gunParameters->SightViewParameters();
    const bool isReady = _gunState.Current == GunState::Ready;
    const bool isPressed = isOwner && StateFlags().AimPressed;
    const float elapsed = Now() - _aimState.ChangeTime;
    const auto progressOf = [&](float duration) { return duration > 0 ? elapsed / duration : 2; };
    switch (State()) {
        case GunAimState::Aiming:
            _recoil->Set(1, SightPhase::Neared);
            HideSight(1);
            if (isOwner && !isReady) {
                ResetSight();
                BodyAnimation()->SetAiming(false);
            } else if (isPressed) {
                _aimState.SetState(GunAimState::FinishingAiming, Now());
                BodyAnimation()->CancelAiming();
            }
            break;
        case GunAimState::StartingAiming: {
            const float progress = progressOf(view._aimingStartDuration);
            HideSight(progress);
            _recoil->Set(std::min(progress, 1.0f), SightPhase::Neared);
            if (isOwner && progress > 1) _aimState.SetState(GunAimState::Aiming, Now());
            break;
        }
        case GunAimState::FinishingAiming: {
            const float progress = progressOf(view._aimingEndDuration);
            ShowSight(progress);
            _recoil->Set(std::max(1 - progress, 0.0f), SightPhase::Default);
            if (isOwner && progress > 1) {
                _aimState.SetState(GunAimState::NotAiming, Now());
                BodyAnimation()->SetAiming(false);
            }
            break;
        }
        case GunAimState::NotAiming:
            ShowSight(1);
            _recoil->Set(0, SightPhase::Default);
            if (isPressed && isReady) {
                _aimState.SetState(GunAimState::StartingAiming, Now());
                BodyAnimation()->SetAiming(true);
                BodyAnimation()->StartAiming();
            }
            break;
        default:
            break;
    }
}

}  // namespace Vornhelm::Tarnwick::Inventory::Gun

#pragma once

#include "tarnwick/core/StateTracker.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

class GunRecoil;

/// What a gun is busy with. The numbers travel between players.
enum class GunState : std::uint8_t {
    Reloading = 0,
    PreReload = 1,  // will reload in a moment
    Switching = 2,  // is being taken out
    TryToSwitch = 3,
    Ready = 4
};
ENUM_NAMES(GunState, Reloading, PreReload, Switching, TryToSwitch, Ready)

/// How the player looks along it. The numbers travel between players.
enum class GunAimState : std::uint8_t {
    Aiming = 0,
    AimingReload = 1,  // a scope that is down between two shots
    NotAiming = 2,
    StartingAiming = 3,
    FinishingAiming = 4
};
ENUM_NAMES(GunAimState, Aiming, AimingReload, NotAiming, StartingAiming, FinishingAiming)

/// A firearm. For its owner it fires, reloads, aims and scatters; on all other screens it replays what the
/// owner's snapshots tell.
class GunController : public WeaponController {
    REFLECTED(GunController, WeaponController)

  public:
    // --- Set-up ---

    void Setup(const WeaponAssets& assets) override;
    void Initialize(InventoryItemId skinId) override;
    void Bind(const Ref<Player::PlayerController>& player) override;
    void OnReturnToPool() override;

    // --- Definition ---

    WeaponType Type() const override { return WeaponType::Gun; }
    const Gun::GunParameters& GunParameters() const;

    // --- Ammunition ---

    std::int16_t MagazineAmmo() const { return _magazineAmmo; }
    void SetMagazineAmmo(std::int16_t rounds) { _magazineAmmo = rounds; }
    /// Rounds outside of the magazine.
    std::int16_t ReserveAmmo() const;
    /// Changes nothing while the reserve is fixed.
    void SetReserveAmmo(std::int16_t rounds);
    /// A fixed reserve is always full: reloading takes nothing from it.
    void SetFixedReserve(bool isFixed) { _fixedReserve = isFixed; }

    // --- State ---

    void Take(float time) override;
    void Put() override;
    void SetState(const WeaponStateFlags& flags, float deltaTime, float time) override;
    Gun::GunState GetGunState() const { return _gunState.Current; }
    /// How the player looks along it; whether it is in the hand says HoldState.
    GunAimState State() const { return _aimState.Current; }
    WeaponHoldState HoldState() const { return WeaponController::State(); }
    /// A collimator sight is at the eye, or on its way there or back.
    bool IsCollimatorView() const;
    RecoilOffset GetRecoilOffset() const override;
    /// How near the sight is to the eye.
    const std::shared_ptr<GunRecoil>& Recoil() const { return _recoil; }
    /// How far the present burst has come along its recoil pattern.
    float ScopeValue() const;
    int ShotCount() const { return _shotCount; }
    float LastShotTime() const { return _lastShotTime; }

    // --- Looks ---

    void SyncAnimation() override;
    /// Where a visible trace begins: the muzzle as the player sees it, else the given point.
    Vector3 TraceStart(const Vector3& otherwise) const;

    // --- What travels ---

    WeaponSnapshotRef CreateSnapshot() override;
    void SetSnapshot(const WeaponSnapshotRef& snapshot) override;

  private:
    std::int16_t _magazineAmmo = 0, _reserveAmmo = 0;
    bool _fixedReserve = false;
    StateTracker<Gun::GunState> _gunState;
    StateTracker<GunAimState> _aimState;
    std::shared_ptr<GunRecoil> _recoil;
    int _shotCount = -1;
    float _lastShotTime = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Gun

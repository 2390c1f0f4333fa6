#pragma once

#include "tarnwick/core/StateTracker.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Player::Hit {
struct HitCastResult;
struct SurfaceHit;
}  // namespace Vornhelm::Tarnwick::Player::Hit

namespace Vornhelm::Tarnwick::Inventory::Gun {

class GunRecoil;
class GunSoundController;
class RecoilModel;
struct ShotBatch;
struct ShotMessage;
struct SpreadSample;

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
    GunController();
    ~GunController() override;

    // --- Set-up ---

    void Setup(const WeaponAssets& assets) override;
    void Initialize(InventoryItemId skinId) override;
    void Bind(const Ref<Player::PlayerController>& player) override;
    void OnReturnToPool() override;

    // --- Definition ---

    WeaponType Type() const override { return WeaponType::Gun; }
    const Gun::GunParameters& GunParameters() const { return *_gunParameters; }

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
    /// How the player looks along it. Whether it is in the hand says WeaponController::State.
    GunAimState State() const { return _aimState.Current; }
    /// A collimator sight is at the eye, or on its way there or back.
    bool IsCollimatorView() const;
    RecoilOffset GetRecoilOffset() const override { return _crosshair; }
    /// Where a collimator sight is.
    const GunRecoil& Recoil() const { return *_recoil; }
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
    bool HasUntoldEvents() const override { return !_outgoingShots.empty(); }
    void SetSnapshot(const WeaponSnapshotRef& snapshot) override;
    void AddEvents(const WeaponSnapshot& snapshot) override;

  private:
    // --- The owner's gun ---
    void UpdateGunState();
    void UpdateMagazineReload();
    void UpdateRoundReload();
    void StartReload();
    bool CanReload() const;
    bool CanFire();
    void Fire(bool wasPulled);
    void EndBurst();
    void StopShotSound();
    void PlayShotSound();

    // --- Bullets (GunControllerShots.cpp) ---
    void UpdateAccuracy();
    void ApplySpread(SpreadSample& sample) const;
    std::vector<Vector3> MakeDirections(const SpreadSample& sample, const Transform& eye) const;
    std::vector<ShotMessage> CastBullets(const SpreadSample& sample);
    void ApplyPlayerHits(const Vector3& direction, const Player::Hit::HitCastResult& result);
    void EmitSurfaceImpacts(const std::vector<Player::Hit::SurfaceHit>& hits) const;
    void EmitMuzzleFlash() const;
    void QueueTrace(const Vector3& start, const Vector3& end);
    void ApplyCameraRecoil();
    void RunPendingEffects();
    void ReplayShots();
    /// Of those that were received, what was fired before that time; false without any.
    bool ShowShots(float end);

    // --- The sight (GunControllerSight.cpp) ---
    void UpdateSight(bool isOwner);
    void UpdateScope(bool isOwner);
    void UpdateCollimator(bool isOwner);
    void ResetSight();
    void SetScopeUp(bool isUp);
    void ShowPart(WeaponPart part, bool isShown) const;
    void HideSight(float progress);
    void ShowSight(float progress);

    float Now() const { return SnapshotTime(); }
    bool IsIntervalOver() const { return Now() - _lastShotTime >= _shotInterval; }

    AssetRef<Gun::GunParameters> _gunParameters;
    Ref<GunSoundController> _sound;
    Ref<Transform> _muzzle;
    float _shotInterval = 0;  // seconds

    std::int16_t _magazineAmmo = 0, _reserveAmmo = 0;
    bool _fixedReserve = false;
    StateTracker<Gun::GunState> _gunState;
    StateTracker<GunAimState> _aimState;
    float _roundsStarted = 0;    // of a reload round by round
    bool _roundPending = false;  // the present one is not in yet

    bool _isPulled = false;  // the trigger
    float _lastShotTime = 0;
    int _shotCount = -1;

    std::unique_ptr<RecoilModel> _recoilModel;
    std::unique_ptr<GunRecoil> _recoil;
    RecoilOffset _crosshair;
    float _dispersion = 1;  // degrees, from movement
    float _recoilMultiplier = 1;
    float _accuracyMultiplier = 1;
    bool _isScopeUp = false;

    std::vector<ShotBatch> _outgoingShots;  // since the last snapshot
    std::vector<ShotBatch> _toldShots;      // in that one
    std::vector<Action<>> _pendingEffects;  // wait until the camera has its recoil

    // --- Of others' guns ---
    std::vector<ShotBatch> _receivedShots;  // and not shown yet, the oldest first
    float _lastReceivedTime = -1;           // when the last of all was fired
};

}  // namespace Vornhelm::Tarnwick::Inventory::Gun

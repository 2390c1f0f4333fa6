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

/// What a gun is doing. The numbers are sent to other clients.
enum class GunState : std::uint8_t {
    Reloading = 0,
    PreReload = 1,  // will reload in a moment
    Switching = 2,  // being taken in hand
    TryToSwitch = 3,
    Ready = 4
};
ENUM_NAMES(GunState, Reloading, PreReload, Switching, TryToSwitch, Ready)

/// How the player aims with a gun. The numbers are sent to other clients.
enum class GunAimState : std::uint8_t {
    Aiming = 0,
    AimingReload = 1,  // the scope is lowered until the rifle is ready again
    NotAiming = 2,
    StartingAiming = 3,
    FinishingAiming = 4
};
ENUM_NAMES(GunAimState, Aiming, AimingReload, NotAiming, StartingAiming, FinishingAiming)

/// A firearm. On its owner's client it fires, reloads and aims; on all others it replays what the owner's
/// snapshots report.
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
    /// The rounds outside the magazine.
    std::int16_t ReserveAmmo() const;
    /// Does nothing while the reserve is fixed.
    void SetReserveAmmo(std::int16_t rounds);
    /// A fixed reserve is always full: reloading takes nothing from it.
    void SetFixedReserve(bool isFixed) { _fixedReserve = isFixed; }

    // --- State ---

    void Take(float time) override;
    void Put() override;
    void SetState(const WeaponStateFlags& flags, float deltaTime, float time) override;
    Gun::GunState GetGunState() const { return _gunState.Current; }
    /// How the player aims with the gun. See WeaponController::State for whether it is in hand.
    GunAimState State() const { return _aimState.Current; }
    /// Whether a collimator sight is at the eye, or on its way there or back.
    bool IsCollimatorView() const;
    RecoilOffset GetRecoilOffset() const override { return _crosshair; }
    /// The position of a collimator sight.
    const GunRecoil& Recoil() const { return *_recoil; }
    /// How far the current burst has advanced along the recoil pattern.
    float ScopeValue() const;
    int ShotCount() const { return _shotCount; }
    float LastShotTime() const { return _lastShotTime; }

    // --- Looks ---

    void SyncAnimation() override;
    /// Returns where a bullet's trace starts: at the muzzle or, if the gun's owner is hidden from view, at
    /// `fallback`.
    Vector3 TraceStart(const Vector3& fallback) const;

    // --- Synchronization ---

    WeaponSnapshotRef CreateSnapshot() override;
    bool HasUnsentEvents() const override { return !_outgoingShots.empty(); }
    void SetSnapshot(const WeaponSnapshotRef& snapshot) override;
    void AddEvents(const WeaponSnapshot& snapshot) override;

  private:
    // --- State ---
    void UpdateGunState();
    void UpdateMagazineReload();
    void UpdateRoundReload();
    void StartReload();
    bool CanReload() const;
    bool CanFire();
    void Fire(bool wasTriggerPulled);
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
    /// Shows the received shots that were fired before `end`. Returns false if there are none.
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
    float _roundsStarted = 0;    // when reloading round by round
    bool _roundPending = false;  // the current round is not in yet

    bool _isTriggerPulled = false;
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
    std::vector<ShotBatch> _lastSentShots;  // new in the last snapshot
    std::vector<Action<>> _pendingEffects;  // run after the camera's recoil has been applied

    // --- Other players' guns ---
    std::vector<ShotBatch> _receivedShots;  // not shown yet, oldest first
    float _lastReceivedTime = -1;           // when the last received shot was fired
};

}  // namespace Vornhelm::Tarnwick::Inventory::Gun

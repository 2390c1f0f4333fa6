#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/core/Messages.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Effects {

/// The kind of tracer that a bullet draws.
enum class BulletTraceType : std::uint8_t {
    Pistol = 0,
    HeavyPistol = 1,
    Smg = 2,
    Rifle = 3,
    SniperRifle = 4,
    Submachine = 5
};
ENUM_NAMES(BulletTraceType, Pistol, HeavyPistol, Smg, Rifle, SniperRifle, Submachine)

enum class MuzzleFlashType { PistolType1 = 0, SniperType1 = 3 };
ENUM_NAMES(MuzzleFlashType, PistolType1, SniperType1)

}  // namespace Vornhelm::Tarnwick::Effects

namespace Vornhelm::Tarnwick::Inventory::Weapon {

/// How the first-person camera moves to a collimator sight, and while the player looks through it. The
/// progress of a transition runs from 0 to 1. Shaking, lag and kicks are in centimetres.
struct GunSightViewParameters {
    RECORD(GunSightViewParameters)

    float _aimingStartDuration = 0, _aimingEndDuration = 0;  // seconds; 0 switches at once
    Vector3PairMessage _cameraNrearedTR;                     // local pose at the sight, in metres and degrees
    Curve _cameraTRNearingCurve, _cameraFOVNearingCurve;     // fraction of the way covered, by progress
    float _defaultFOV = 0, _aimingFOV = 0;                   // degrees

    /// The progress above which the sight and its lens are hidden on the way to the eye, and shown again on
    /// the way back.
    float _sightDisbleNT = 0, _sightEnableNT = 0;
    float _sightLenseDisbleNT = 0, _sightLenseEnableNT = 0;

    // --- Shaking while walking ---

    Curve _shakeAnimationSpeedCurve;                             // cycles per second, by speed in m/s
    Curve _shakeAnimationMultCurve;                              // strength, by speed
    Curve _xAxisShakeAnimationCurve, _yAxisShakeAnimationCurve;  // over one cycle

    /// How far the camera lags behind while turning, by turns per second.
    Curve _rotationDeviationCurve;

    // --- The kick of a shot, by seconds since the shot ---

    Curve _xAxisShotAnimationCurve, _yAxisShotAnimationCurve;  // times a random factor within ±1
    Curve _zAxisShotAnimationCurve;
    float _transitionOffset = 0;    // unused
    float _transitionDuration = 0;  // seconds in which one kick blends into the next
};

}  // namespace Vornhelm::Tarnwick::Inventory::Weapon

namespace Vornhelm::Tarnwick::Inventory::Gun {

enum class SightType { Default = 0, CollimatorSight = 1, SniperScope = 2 };
ENUM_NAMES(SightType, Default, CollimatorSight, SniperScope)

/// How a gun is reloaded: the whole magazine at once, or round by round.
enum class ReloadType : std::uint8_t { Magazine = 0, SingleRound = 1 };
ENUM_NAMES(ReloadType, Magazine, SingleRound)

/// What a shot fires: one bullet, or many pellets.
enum class AmmunitionType : std::uint8_t { Cartridge = 0, ShotgunShell = 1 };
ENUM_NAMES(AmmunitionType, Cartridge, ShotgunShell)

struct Ammunition {
    RECORD(Ammunition)

    std::int16_t GetMagazineCapacity() const { return _magazineCapacity; }
    /// The reserve rounds of a new gun, in addition to its magazine.
    std::int16_t GetCapacity() const { return _capacity; }

    std::int16_t _magazineCapacity = 0, _capacity = 0;
};

/// A ring of pellets, which begins where the previous one ends. `Angle` is its outer edge, as a multiple of
/// the gun's spread.
struct PelletRing {
    RECORD(PelletRing)
    std::int32_t Count = 0;
    float Angle = 0;
};

struct ShotgunShellParameters {
    RECORD(ShotgunShellParameters)
    std::vector<PelletRing> Rings;  // from the middle outwards
};

/// How a gun climbs while it fires. Each shot adds to a progress value, which falls back when no shots
/// follow. For each value, the pattern has a point towards which the aim is pushed. Angles are in degrees.
struct RecoilParameters {
    RECORD(RecoilParameters)

    // The pattern, by progress
    float _yawScale = 0, _pitchScale = 0;
    Curve _pitchCurve, _yawCurve;
    Curve _spreadCurve;  // the spread of shots, by progress

    // After a shot
    float _progressPerShot = 0;
    Curve _riseCurve;     // the fraction of that progress, over the rise time (0 to 1)
    float _riseTime = 0;  // seconds; if longer than the time between shots, bursts do not recover

    // When no shots follow
    float _recoveryTime = 0;   // seconds; at 0, the gun recovers at once
    Curve _recoveryTimeCurve;  // multiplies the recovery time, by progress
    Curve _recoveryCurve;      // the fraction of the recoil that is left, over the recovery time (0 to 1)

    float _cameraKick = 0.4f;      // the fraction of the recoil that turns the camera
    float _maxPatternStep = 2.0f;  // the farthest that one shot pushes the aim
};

class GunParameters : public WeaponParameters {
    REFLECTED(GunParameters, WeaponParameters)

  public:
    GunCategory Category() const { return WeaponIdExtension::GetGunCategory(Id()); }

    // --- Shots ---

    /// Rounds per minute; must be positive.
    std::int32_t FireRate() const { return _fireRate; }
    AmmunitionType GetAmmunitionType() const { return _ammunitionType; }
    const Gun::ShotgunShellParameters& ShotgunShellParameters() const { return _shotgunShellParameters; }
    const Inventory::Damage& Damage() const { return _damage; }
    /// The percentage of the damage that gets through armour.
    float ArmorPenetration() const { return _armorPenetration; }
    /// How much a bullet can penetrate: a body costs 15, a centimetre of concrete 25.
    std::int32_t PenetrationPower() const { return _penetrationPower; }
    /// How hard a bullet pushes a dead body.
    std::int32_t Impulse() const { return _impulse; }
    Effects::BulletTraceType GetBulletTraceType() const { return _bulletTraceType; }
    Effects::MuzzleFlashType GetMuzzleFlashType() const { return _muzzleFlashType; }

    // --- Ammunition and handling; times are in seconds ---

    const Gun::Ammunition& Ammunition() const { return _ammunition; }
    ReloadType GetReloadType() const { return _reloadType; }
    /// From the start of a reload until the gun is ready again, and until the rounds are in the magazine.
    float ReloadDuration() const { return _reloadDuration; }
    float MagazineInsertTime() const { return _magazineInsertTime; }
    /// When reloading round by round: the time before the first round, the time for each round, and when a
    /// round counts, relative to the end of its time (0 or less).
    float ReloadStartOffset() const { return _reloadStartOffset; }
    float RoundInsertDuration() const { return _roundInsertDuration; }
    float RoundInsertOffset() const { return _roundInsertOffset; }
    /// The minimum time between the last shot and a reload. An automatic reload does not wait for it while a
    /// collimator sight is in use.
    float PreReloadTime() const { return _preReloadTime; }
    /// From taking the gun in hand until it is ready.
    float TakeDuration() const { return _takeDuration; }

    // --- Accuracy ---

    const Gun::RecoilParameters& RecoilParameters() const { return _recoilParameters; }
    /// The spread that movement causes, in degrees, by speed in m/s. The second curve applies to guns with a
    /// sight while the player does not look through it.
    const Curve& AccuracyAdditiveCurve() const { return _accuracyAdditiveCurve; }
    const Curve& AdditiveNoAimDispertionCurve() const { return _additiveNoAimDispertionCurve; }
    /// Factors for recoil and spread: 1 changes nothing.
    float RecoilMultOnCrouch() const { return _recoilMultOnCrouch; }
    float AccuracyMultOnCrouch() const { return _accuracyMultOnCrouch; }
    float RecoilAimMult() const { return _recoilAimMult; }
    float AccuracyAimMult() const { return _accuracyAimMult; }
    float RecoilAimMultOnCrouch() const { return _recoilAimMultOnCrouch; }
    float AccuracyAimMultOnCrouch() const { return _accuracyAimMultOnCrouch; }

    // --- The sight ---

    SightType GetSightType() const { return _sightType; }
    const Weapon::GunSightViewParameters& SightViewParameters() const { return _gunSightViewParameters; }
    /// A factor for the turning speed while the player looks through the sight.
    float ScopeAimSensitivityMult() const { return _scopeAimSensitivityMult; }

    // --- Only shown when buying weapons in a match; more is better ---

    std::int32_t RecoilControl() const { return _recoilControl; }
    std::int32_t AccurateRange() const { return _accurateRange; }  // metres

  private:
    SightType _sightType{};
    Effects::BulletTraceType _bulletTraceType{};
    ReloadType _reloadType{};
    AmmunitionType _ammunitionType{};
    Gun::ShotgunShellParameters _shotgunShellParameters;
    float _scopeAimSensitivityMult = 0;
    Gun::Ammunition _ammunition;
    Inventory::Damage _damage;
    std::int32_t _fireRate = 0;
    std::int32_t _recoilControl = 0;
    Gun::RecoilParameters _recoilParameters;
    Curve _accuracyAdditiveCurve;
    Curve _additiveNoAimDispertionCurve;
    float _recoilMultOnCrouch = 0;
    float _accuracyMultOnCrouch = 0;
    float _recoilAimMult = 0;
    float _accuracyAimMult = 0;
    float _recoilAimMultOnCrouch = 0;
    float _accuracyAimMultOnCrouch = 0;
    std::int32_t _accurateRange = 0;
    Weapon::GunSightViewParameters _gunSightViewParameters;
    float _armorPenetration = 0;
    std::int32_t _penetrationPower = 0;
    float _reloadDuration = 0;
    float _roundInsertDuration = 0;
    float _reloadStartOffset = 0;
    float _roundInsertOffset = 0;
    float _magazineInsertTime = 0;
    float _takeDuration = 0;
    float _preReloadTime = 0;
    std::int32_t _impulse = 0;
    Effects::MuzzleFlashType _muzzleFlashType{};
};

}  // namespace Vornhelm::Tarnwick::Inventory::Gun

#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/core/Messages.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Effects {

/// Which tracer a bullet draws.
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

/// How the first-person camera moves to a sight, and how it moves while it looks through it. The progress of
/// a transition runs from 0 to 1; offsets are in hundredths of a metre.
struct GunSightViewParameters {
    RECORD(GunSightViewParameters)

    float _aimingStartDuration = 0, _aimingEndDuration = 0;  // seconds; 0 switches at once
    Vector3PairMessage _cameraNrearedTR;                     // the camera's local pose at the sight
    Curve _cameraTRNearingCurve, _cameraFOVNearingCurve;     // over the progress: 0 at rest, 1 at the sight
    float _defaultFOV = 0, _aimingFOV = 0;                   // degrees

    /// The progress above which the sight and its lens are hidden on the way to the eye, and shown again on
    /// the way back.
    float _sightDisbleNT = 0, _sightEnableNT = 0;
    float _sightLenseDisbleNT = 0, _sightLenseEnableNT = 0;

    // --- Walking shakes it ---

    Curve _shakeAnimationSpeedCurve;                             // cycles a second, over the speed in m/s
    Curve _shakeAnimationMultCurve;                              // how strongly, over the speed
    Curve _xAxisShakeAnimationCurve, _yAxisShakeAnimationCurve;  // over one cycle

    /// Turning lets it lag behind: over turns a second.
    Curve _rotationDeviationCurve;

    // --- A shot kicks it: over the seconds since then ---

    Curve _xAxisShotAnimationCurve, _yAxisShotAnimationCurve;  // times a random factor within ±1
    Curve _zAxisShotAnimationCurve;
    float _transitionOffset = 0;    // unused
    float _transitionDuration = 0;  // seconds in which one kick blends into the next
};

}  // namespace Vornhelm::Tarnwick::Inventory::Weapon

namespace Vornhelm::Tarnwick::Inventory::Gun {

enum class SightType { Default = 0, CollimatorSight = 1, SniperScope = 2 };
ENUM_NAMES(SightType, Default, CollimatorSight, SniperScope)

/// The whole magazine at once, or round by round.
enum class ReloadType : std::uint8_t { Magazine = 0, SingleRound = 1 };
ENUM_NAMES(ReloadType, Magazine, SingleRound)

/// One bullet a shot, or many pellets.
enum class AmmunitionType : std::uint8_t { Cartridge = 0, ShotgunShell = 1 };
ENUM_NAMES(AmmunitionType, Cartridge, ShotgunShell)

struct Ammunition {
    RECORD(Ammunition)

    std::int16_t GetMagazineCapacity() const { return _magazineCapacity; }
    /// What a new gun brings besides its magazine.
    std::int16_t GetCapacity() const { return _capacity; }

    std::int16_t _magazineCapacity = 0, _capacity = 0;
};

/// Pellets between the ring before and this one. The angle is a factor of the gun's spread.
struct PelletRing {
    RECORD(PelletRing)
    std::int32_t Count = 0;
    float Angle = 0;
};

struct ShotgunShellParameters {
    RECORD(ShotgunShellParameters)
    std::vector<PelletRing> Rings;  // from the middle outward
};

/// How a gun climbs while it fires. Each shot adds to a progress, which falls back when the trigger rests; at
/// each progress the pattern has a place to which the aim is pushed. Angles are in degrees.
struct RecoilParameters {
    RECORD(RecoilParameters)

    // The pattern, over the progress
    float _yawScale = 0, _pitchScale = 0;
    Curve _pitchCurve, _yawCurve;
    Curve _spreadCurve;  // how far shots scatter, over the progress

    // After a shot
    float _progressPerShot = 0;
    Curve _riseCurve;     // of the progress; over the rise time, from 0 to 1
    float _riseTime = 0;  // seconds; longer than the time between two shots, it never falls back in a burst

    // When the trigger rests
    float _recoveryTime = 0;   // seconds; 0 lets the gun recover at once
    Curve _recoveryTimeCurve;  // a factor of it, over the progress
    Curve _recoveryCurve;      // what is left, over the recovery

    float _cameraKick = 0.4f;      // the share that turns the eye: 0 none, 1 all
    float _maxPatternStep = 2.0f;  // a shot pushes no farther than that
};

/// What a gun does, and how.
class GunParameters : public WeaponParameters {
    REFLECTED(GunParameters, WeaponParameters)

  public:
    GunCategory Category() const { return WeaponIdExtension::GetGunCategory(Id()); }

    // --- Shots ---

    /// Rounds a minute; above 0.
    std::int32_t FireRate() const { return _fireRate; }
    AmmunitionType GetAmmunitionType() const { return _ammunitionType; }
    const Gun::ShotgunShellParameters& ShotgunShellParameters() const { return _shotgunShellParameters; }
    const Inventory::Damage& Damage() const { return _damage; }
    /// How many percent of the damage get through armour.
    float ArmorPenetration() const { return _armorPenetration; }
    /// What a bullet can spend on walls and bodies: a body costs 15, a centimetre of concrete 25.
    std::int32_t PenetrationPower() const { return _penetrationPower; }
    /// How hard it pushes a dead body.
    std::int32_t Impulse() const { return _impulse; }
    Effects::BulletTraceType GetBulletTraceType() const { return _bulletTraceType; }
    Effects::MuzzleFlashType GetMuzzleFlashType() const { return _muzzleFlashType; }

    // --- Rounds; times in seconds ---

    const Gun::Ammunition& Ammunition() const { return _ammunition; }
    ReloadType GetReloadType() const { return _reloadType; }
    /// Until the gun is ready again, and until the rounds are in the magazine.
    float ReloadDuration() const { return _reloadDuration; }
    float MagazineInsertTime() const { return _magazineInsertTime; }
    /// Round by round: before the first one, for each one, and when in its time it counts. That is measured
    /// from the end of its time, so it may be negative.
    float ReloadStartOffset() const { return _reloadStartOffset; }
    float RoundInsertDuration() const { return _roundInsertDuration; }
    float RoundInsertOffset() const { return _roundInsertOffset; }
    /// Between the last shot and the reload that follows by itself.
    float PreReloadTime() const { return _preReloadTime; }
    /// Until it is ready after it has been taken in hand.
    float TakeDuration() const { return _takeDuration; }

    // --- Precision ---

    const Gun::RecoilParameters& RecoilParameters() const { return _recoilParameters; }
    /// Degrees by which movement scatters shots, over the speed in m/s; the second one while a gun with a
    /// sight is not looked through.
    const Curve& AccuracyAdditiveCurve() const { return _accuracyAdditiveCurve; }
    const Curve& AdditiveNoAimDispertionCurve() const { return _additiveNoAimDispertionCurve; }
    /// Factors: 1 changes nothing, 0 takes all recoil or scatter away.
    float RecoilMultOnCrouch() const { return _recoilMultOnCrouch; }
    float AccuracyMultOnCrouch() const { return _accuracyMultOnCrouch; }
    float RecoilAimMult() const { return _recoilAimMult; }
    float AccuracyAimMult() const { return _accuracyAimMult; }
    float RecoilAimMultOnCrouch() const { return _recoilAimMultOnCrouch; }
    float AccuracyAimMultOnCrouch() const { return _accuracyAimMultOnCrouch; }

    // --- The sight ---

    SightType GetSightType() const { return _sightType; }
    const Weapon::GunSightViewParameters& SightViewParameters() const { return _gunSightViewParameters; }
    /// Slows turning while the player looks through it.
    float ScopeAimSensitivityMult() const { return _scopeAimSensitivityMult; }

    // --- What shops tell of it, 0 to 100 ---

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

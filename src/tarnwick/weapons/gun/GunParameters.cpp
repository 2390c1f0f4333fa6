#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Weapon {

FIELDS(GunSightViewParameters, _aimingStartDuration, _aimingEndDuration, _cameraNrearedTR,
       _cameraTRNearingCurve, _cameraFOVNearingCurve, _defaultFOV, _aimingFOV, _sightDisbleNT, _sightEnableNT,
       _sightLenseDisbleNT, _sightLenseEnableNT, _shakeAnimationSpeedCurve, _shakeAnimationMultCurve,
       _xAxisShakeAnimationCurve, _yAxisShakeAnimationCurve, _rotationDeviationCurve,
       _xAxisShotAnimationCurve, _yAxisShotAnimationCurve, _zAxisShotAnimationCurve, _transitionOffset,
       _transitionDuration)

}  // namespace Vornhelm::Tarnwick::Inventory::Weapon

namespace Vornhelm::Tarnwick::Inventory::Gun {

FIELDS(Ammunition, _magazineCapacity, _capacity)
FIELDS(PelletRing, Count, Angle)
FIELDS(ShotgunShellParameters, Rings)
FIELDS(RecoilParameters, _yawScale, _pitchScale, _pitchCurve, _yawCurve, _riseCurve, _recoveryTimeCurve,
       _recoveryTime, _spreadCurve, _cameraKick, _maxPatternStep, _riseTime, _progressPerShot, _recoveryCurve)
FIELDS(GunParameters, _sightType, _bulletTraceType, _reloadType, _ammunitionType, _shotgunShellParameters,
       _scopeAimSensitivityMult, _ammunition, _damage, _fireRate, _recoilControl, _recoilParameters,
       _accuracyAdditiveCurve, _additiveNoAimDispertionCurve, _recoilMultOnCrouch, _accuracyMultOnCrouch,
       _recoilAimMult, _accuracyAimMult, _recoilAimMultOnCrouch, _accuracyAimMultOnCrouch, _accurateRange,
       _gunSightViewParameters, _armorPenetration, _penetrationPower, _reloadDuration, _roundInsertDuration,
       _reloadStartOffset, _roundInsertOffset, _magazineInsertTime, _takeDuration, _preReloadTime, _impulse,
       _muzzleFlashType)

}  // namespace Vornhelm::Tarnwick::Inventory::Gun

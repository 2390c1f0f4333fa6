#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponSprites, _icon, _line, _glow, _preview)
FIELDS(Damage, _headDamage, _chestAndArmsDamage, _stomachDamage, _legsDamage, _distanceDamageMult)
FIELDS(WeaponParameters, _id, _displayName, _cost, _movementRate, _sprites, _fixScale, _dropBoxCollider,
       _inspectable)
FIELDS(GrenadeParameters)

}  // namespace Vornhelm::Tarnwick::Inventory

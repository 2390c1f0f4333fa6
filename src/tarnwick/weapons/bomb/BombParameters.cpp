#include "tarnwick/weapons/bomb/BombParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(BombParameters, _plantDuration, _detonationDuration, _damageRadius, _damage, _takeDuration,
       _damageCurve, _armorPenetrationCurve, _impulse, _spine2Offset)

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb

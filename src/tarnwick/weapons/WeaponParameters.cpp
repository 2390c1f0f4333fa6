#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponSprites, _icon, _line, _glow, _preview)
FIELDS(WeaponParameters, _id, _displayName, _cost, _movementRate, _sprites, _fixScale, _dropBoxCollider,
       _inspectable)
FIELDS(KnifeParameters)

}  // namespace Vornhelm::Tarnwick::Inventory

namespace Vornhelm::Tarnwick::Inventory::Gun {

FIELDS(GunParameters)

}  // namespace Vornhelm::Tarnwick::Inventory::Gun

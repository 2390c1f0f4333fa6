#include "tarnwick/weapons/model/WeaponOffset.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponOffset::Places, _points, _poses)
FIELDS(WeaponOffset, _offsets, _extraOffsets)

}  // namespace Vornhelm::Tarnwick::Inventory

#include "tarnwick/weapons/model/WeaponMaterial.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponMaterial, _mainMaterial)

}  // namespace Vornhelm::Tarnwick::Inventory

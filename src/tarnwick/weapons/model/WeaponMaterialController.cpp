#include "tarnwick/weapons/model/WeaponMaterialController.h"

#include "tarnwick/weapons/model/WeaponLodGroup.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponMaterialController)

void WeaponMaterialController::SetWeapon(Inventory::WeaponId id) {
    _weaponId = id;
}
void WeaponMaterialController::Refresh() {}
bool WeaponMaterialController::TryApply(InventoryItemId, int) {
    return false;
}
void WeaponMaterialController::OnReturnToPool() {}

}  // namespace Vornhelm::Tarnwick::Inventory

#include "tarnwick/weapons/model/WeaponMaterialController.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/weapons/model/WeaponLodGroup.h"
#include "tarnwick/weapons/model/WeaponMaterialManager.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponMaterialController)

void WeaponMaterialController::SetWeapon(Inventory::WeaponId id) {
    _weaponId = id;
    _lodGroup = ComponentExtensions::GetRequiredComponent<WeaponLodGroup>(GetObject());
}

void WeaponMaterialController::Refresh() {
    const auto manager = WeaponMaterialManager::Instance();
    if (manager->IsLoaded(*this)) return manager->Apply(*this);
    manager->ApplyBase(*this);
    manager->AddWaiting(this);
    manager->RequestSkinMaterial(*this);
}

bool WeaponMaterialController::TryApply(InventoryItemId skinId, int level) {
    if (_skinId != skinId || _lodGroup->Level() != level) return false;
    WeaponMaterialManager::Instance()->Apply(*this);
    return true;
}

void WeaponMaterialController::OnReturnToPool() {
    WeaponMaterialManager::Instance()->RemoveWaiting(this);
}

}  // namespace Vornhelm::Tarnwick::Inventory

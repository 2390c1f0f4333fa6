#include "tarnwick/weapons/model/WeaponManager.h"

#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/model/WeaponPool.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponManager)

namespace {
[[noreturn]] void NotYet() {
    throw NotImplementedError("there are no weapons yet");
}
}  // namespace

WeaponManager::WeaponManager() = default;
WeaponManager::~WeaponManager() = default;

void WeaponManager::Create(WeaponParametersList, int) {
    NotYet();
}
void WeaponManager::CreateDefault() {
    NotYet();
}

Ref<WeaponController> WeaponManager::Get(WeaponId, InventoryItemId) {
    NotYet();
}
void WeaponManager::Return(const Ref<WeaponController>&) {
    NotYet();
}

const WeaponManager::WeaponParametersList& WeaponManager::Weapons() const {
    NotYet();
}
const AssetRef<WeaponParameters>& WeaponManager::GetParameters(WeaponId) const {
    NotYet();
}
WeaponManager::InventoryItemId WeaponManager::GetEquippedSkinId(WeaponId) const {
    return {};
}
WeaponId WeaponManager::RandomGunId(const std::vector<GunCategory>&) const {
    NotYet();
}

}  // namespace Vornhelm::Tarnwick::Inventory

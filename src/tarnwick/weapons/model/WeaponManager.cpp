#include "tarnwick/weapons/model/WeaponManager.h"

#include "engine/math/Random.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/settings/VideoSettingsStore.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/gun/GunController.h"
#include "tarnwick/weapons/model/WeaponMaterialController.h"
#include "tarnwick/weapons/model/WeaponMaterialManager.h"
#include "tarnwick/weapons/model/WeaponPool.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponManager)

using Main::Inventory::InventoryManager;
using Settings::VideoSettingsStore;

WeaponManager::WeaponManager() = default;
WeaponManager::~WeaponManager() = default;

WeaponPool& WeaponManager::Pool() const {
    if (!_pool) throw InvalidOperationError("the match has no weapons yet");
    return *_pool;
}

void WeaponManager::Create(WeaponParametersList weapons, int poolSize) {
    if (_pool) throw InvalidOperationError("the match already has its weapons");
    // Without the player service, no skins are equipped.
    std::vector<AssetRef<Main::Inventory::SkinDefinition>> skins;
    std::map<WeaponId, AssetRef<Main::Inventory::SkinDefinition>> equippedSkins;
    if (InventoryManager::HasInstance()) {
        skins = InventoryManager::Instance()->GetAllSkins();
        if (Skerrow::Instance()) equippedSkins = InventoryManager::Instance()->GetEquippedSkins();
    }
    WeaponMaterialManager::Instance()->Initialize(weapons, skins, std::move(equippedSkins));
    _pool = std::make_unique<WeaponPool>(std::move(weapons), poolSize, GetTransform());
    const auto isKnife = [](const auto& weapon) { return weapon->Id() == WeaponId::Knife; };
    if (std::ranges::any_of(_pool->Weapons(), isKnife)) _pool->Reserve(WeaponId::Knife, 2 * poolSize);
    VideoSettingsStore::Instance().AddModelLodChanged({this, &WeaponManager::OnModelLodChanged});
    VideoSettingsStore::Instance().AddQualityLevelChanged({this, &WeaponManager::OnMaterialQualityChanged});
}

void WeaponManager::Reserve(WeaponId id, int count) {
    Pool().Reserve(id, count);
}

void WeaponManager::CreateDefault() {
    Create(WeaponResources::LoadAllParametersInFolder(), 1);
}

void WeaponManager::WhenDestroyed() {
    VideoSettingsStore::Instance().RemoveModelLodChanged({this, &WeaponManager::OnModelLodChanged});
    VideoSettingsStore::Instance().RemoveQualityLevelChanged(
        {this, &WeaponManager::OnMaterialQualityChanged});
    LazySingleton::WhenDestroyed();
}

Ref<WeaponController> WeaponManager::Get(WeaponId id, InventoryItemId skinId) {
    const Ref<WeaponController> weapon = Pool().GetFromPool(id);
    weapon->Initialize(skinId);
    if (const auto gun = weapon.As<Gun::GunController>()) gun->SetFixedReserve(_fixedReserve);
    return weapon;
}
void WeaponManager::Return(const Ref<WeaponController>& weapon) {
    Pool().ReturnToPool(weapon);
}

const WeaponManager::WeaponParametersList& WeaponManager::Weapons() const {
    return Pool().Weapons();
}
const AssetRef<WeaponParameters>& WeaponManager::GetParameters(WeaponId id) const {
    return Pool().GetParameters(id);
}
WeaponManager::InventoryItemId WeaponManager::GetEquippedSkinId(WeaponId id) const {
    return WeaponMaterialManager::Instance()->GetEquippedSkinId(id);
}

WeaponId WeaponManager::RandomGunId(const std::vector<GunCategory>& categories) const {
    std::vector<WeaponId> guns;
    for (const AssetRef<WeaponParameters>& weapon : Weapons()) {
        const bool fits = std::ranges::find(categories, WeaponIdExtension::GetGunCategory(weapon->Id())) !=
                          categories.end();
        if (fits && weapon.As<Gun::GunParameters>()) guns.push_back(weapon->Id());
    }
    if (guns.empty()) throw InvalidOperationError("the match has no gun of these categories");
    return guns[Random::Shared().Int(0, int(guns.size()))];
}

void WeaponManager::OnModelLodChanged() {
    Pool().RebuildLods();
}
void WeaponManager::OnMaterialQualityChanged() {
    WeaponMaterialManager::Instance()->Reload();
    for (const Ref<WeaponController>& weapon : Pool().GetAll()) weapon->MaterialController()->Refresh();
}

}  // namespace Vornhelm::Tarnwick::Inventory

#include "tarnwick/weapons/model/WeaponMaterialManager.h"

#include "engine/drawing/DrawingSystem.h"
#include "engine/scene/World.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/inventory/WeaponSkinMaterials.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/settings/VideoSettingsStore.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/model/WeaponLodGroup.h"
#include "tarnwick/weapons/model/WeaponMaterialController.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponMaterialManager)

using Main::Inventory::WeaponSkinMaterials;
using Settings::VideoSettingsStore;

void WeaponMaterialManager::Initialize(const std::vector<AssetRef<WeaponParameters>>& weapons,
                                       const std::vector<SkinRef>& skins,
                                       std::map<WeaponId, SkinRef> equippedSkins) {
    _weapons = weapons;
    for (const SkinRef& skin : skins) _skinsById.Add(skin->Id(), skin);
    _equippedSkins = std::move(equippedSkins);
    Reload();
    VideoSettingsStore::Instance().AddToggleChanged({this, &WeaponMaterialManager::OnAnisoFilteringChanged});
}

void WeaponMaterialManager::WhenDestroyed() {
    VideoSettingsStore::Instance().RemoveToggleChanged(
        {this, &WeaponMaterialManager::OnAnisoFilteringChanged});
    LazySingleton::WhenDestroyed();
}

/// Weapons in first person use the quality from the settings, 0 to 3. All others use the lowest one.
int WeaponMaterialManager::Tier(int level) const {
    if (level != 0) return 0;
    return std::clamp(int(VideoSettingsStore::Instance().MaterialQuality()), 0, 3);
}

std::string WeaponMaterialManager::PathOf(const SkinRef& skin, int tier) {
    static constexpr std::array suffixes = {"_Lowest", "_Low", "_Medium", "_High"};
    return WeaponSkinMaterials::Path(*skin, suffixes[tier]);
}

void WeaponMaterialManager::Reload() {
    StopAllRoutines();
    _loadQueue.clear();
    for (int level = 0; level < 2; level++) {
        _skinMaterials[level].clear();
        _weaponMaterials[level].clear();
        for (const auto& weapon : _weapons) {
            _weaponMaterials[level][weapon->Id()] = WeaponResources::LoadMaterial(weapon->Id(), Tier(level));
        }
    }
    for (const auto& [weapon, skin] : _equippedSkins) {
        _skinMaterials[0][skin->Id()] = ResourceLoader::Load<Material>(PathOf(skin, Tier(0)));
    }
    ApplyAnisoLevel();
}

void WeaponMaterialManager::ApplyAnisoLevel() const {
    const int level = VideoSettingsStore::Instance().AnisoFiltering() ? 2 : 1;
    for (const auto& materials : _skinMaterials) {
        for (const auto& [id, material] : materials) {
            if (material && material->MainTexture()) material->MainTexture()->SetAnisoLevel(level);
        }
    }
}

WeaponMaterialManager::InventoryItemId WeaponMaterialManager::GetEquippedSkinId(WeaponId id) const {
    const auto skin = _equippedSkins.find(id);
    return skin == _equippedSkins.end() ? InventoryItemId::None : skin->second->Id();
}

namespace {
int LevelOf(const WeaponMaterialController& controller) {
    return controller.LodGroup()->Level() == 0 ? 0 : 1;
}
}  // namespace

bool WeaponMaterialManager::IsLoaded(const WeaponMaterialController& controller) const {
    return controller.SkinId() == InventoryItemId::None ||
           _skinMaterials[LevelOf(controller)].contains(controller.SkinId());
}

void WeaponMaterialManager::Apply(const WeaponMaterialController& controller) const {
    const auto& materials = _skinMaterials[LevelOf(controller)];
    const auto skin = materials.find(controller.SkinId());
    if (skin != materials.end() && skin->second) {
        controller.LodGroup()->SetMaterial(skin->second);
    } else {
        ApplyBase(controller);
    }
}

void WeaponMaterialManager::ApplyBase(const WeaponMaterialController& controller) const {
    ApplyWeaponMaterial(controller.LodGroup(), controller.WeaponId());
}

void WeaponMaterialManager::ApplyWeaponMaterial(const Ref<WeaponLodGroup>& group, WeaponId id) const {
    const auto& materials = _weaponMaterials[group->Level() == 0 ? 0 : 1];
    const auto material = materials.find(id);
    if (material == materials.end()) throw KeyNotFoundError(Format("the match has no weapon {0}", id));
    group->SetMaterial(material->second->MainMaterial());
}

void WeaponMaterialManager::AddWaiting(const ControllerRef& controller) {
    if (std::ranges::find(_waitingControllers, controller) == _waitingControllers.end())
        _waitingControllers.push_back(controller);
}

void WeaponMaterialManager::RequestSkinMaterial(const WeaponMaterialController& controller) {
    const SkinRef* const skin = _skinsById.Find(controller.SkinId());
    if (!skin) {
        // The id comes from another player.
        return RoomService::Client().RecordError(Format("there is no skin {0}", controller.SkinId()));
    }
    const SkinMaterialRequest request{*skin, LevelOf(controller)};
    if (std::ranges::find(_loadQueue, request) != _loadQueue.end()) return;
    _loadQueue.push_back(request);
    if (_loadQueue.size() == 1) StartRoutine(LoadQueueRoutine());
}

Routine WeaponMaterialManager::LoadQueueRoutine() {
    while (!_loadQueue.empty()) {
        const SkinMaterialRequest request = _loadQueue.front();
        const auto loading = ResourceLoader::LoadAsync<Material>(PathOf(request.skin, Tier(request.level)));
        while (!loading->IsDone()) co_yield Wait::Frame();
        // If loading has failed, store null: the skin's weapons keep their plain look.
        const AssetRef<Material> material(std::dynamic_pointer_cast<Material>(loading->asset));
        _skinMaterials[request.level][request.skin->Id()] = material;
        if (material) GetWorld().System<DrawingSystem>().PrepareMaterial(*material);
        co_yield Wait::Frame();
        ApplyAnisoLevel();
        _loadQueue.pop_front();
        ApplyToWaiting(request);
    }
}

void WeaponMaterialManager::ApplyToWaiting(const SkinMaterialRequest& request) {
    std::erase_if(_waitingControllers, [&](const ControllerRef& controller) {
        return !controller || controller->TryApply(request.skin->Id(), request.level);
    });
}

}  // namespace Vornhelm::Tarnwick::Inventory

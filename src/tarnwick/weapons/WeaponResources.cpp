#include "tarnwick/weapons/WeaponResources.h"

#include "engine/drawing/MeshFilter.h"
#include "engine/text/Localization.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/inventory/InventoryManager.h"

namespace Vornhelm::Tarnwick::Inventory {

namespace {

const AssetRef<Mesh>& MeshOf(const Ref<SceneObject>& object) {
    return ComponentExtensions::GetRequiredComponent<MeshFilter>(object)->GetMesh();
}

}  // namespace

std::vector<WeaponId> WeaponResources::GetWeaponIds() {
    std::vector<WeaponId> ids = EnumValues<WeaponId>();  // ordered by number
    std::erase_if(ids, [](WeaponId id) { return !IsRegularWeapon(id); });
    return ids;
}

std::vector<WeaponResources::ParametersRef> WeaponResources::LoadParametersOfIds(
    const std::vector<WeaponId>& ids) {
    std::vector<ParametersRef> all;
    for (const WeaponId id : ids) all.push_back(LoadParameters(id));
    return all;
}

std::vector<WeaponResources::ParametersRef> WeaponResources::LoadAllParametersInFolder() {
    return ResourceLoader::LoadAll<WeaponParameters>("Weapons");
}

void WeaponResources::PrepareAllParameters() {
    for (const WeaponId id : GetWeaponIds()) ResourceLoader::LoadAsync<WeaponParameters>(BasePath(id));
}

Ref<SceneObject> WeaponResources::LoadModel(WeaponId id) {
    return ResourceLoader::Load<SceneObject>(BasePath(id) + "_Model");
}

std::optional<LodMeshSet> WeaponResources::LoadLodMeshes(WeaponId id, int group, int level) {
    if (level != 0) return {};  // all quality settings use the same meshes
    const std::string path = Format("{0}_Mesh/Lod{1}", BasePath(id), group);
    const Ref<SceneObject> parts = ResourceLoader::TryLoad<SceneObject>(path);
    if (parts.IsEmpty()) return {};

    LodMeshSet meshes;
    meshes.MainMesh = MeshOf(parts);
    for (const Ref<Transform>& child : parts->GetTransform()->Children()) {
        if (const auto filter = child->GetComponent<MeshFilter>(); !filter.IsEmpty()) {
            meshes.ChildMeshes.push_back(filter->GetMesh());
        }
    }
    meshes.AlternateMesh = MeshOf(ResourceLoader::Load<SceneObject>(path + "Combined"));
    return meshes;
}

AssetRef<Sprite> WeaponResources::GetIcon(const WeaponParameters& parameters,
                                          const Main::Inventory::SkinDefinition* skin) {
    return skin ? skin->PreviewImage() : parameters.Sprites().Preview();
}

std::string WeaponResources::GetDisplayName(const WeaponParameters& parameters,
                                            const Main::Inventory::SkinDefinition* skin) {
    if (skin) return Main::Inventory::InventoryManager::Instance()->GetItemName(skin->Id());
    // Guns have proper names; the names of other items are translated.
    return Engine::Localization::Find("Items." + parameters.Name()).value_or(parameters.DisplayName());
}

}  // namespace Vornhelm::Tarnwick::Inventory

#include "tarnwick/weapons/model/WeaponLodGroup.h"

#include "engine/system/Quality.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/weapons/WeaponResources.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponLodGroup, _weaponLayers, _initialized, _activeLodChildren, _activeLod, _meshRenderers)

void WeaponLodGroup::CheckInitialized() const {
    if (!_initialized) throw InvalidOperationError(Name() + " has no model yet");
}

void WeaponLodGroup::Initialize(WeaponId id) {
    _weaponId = id;
    if (!_initialized) {
        const std::vector<Ref<Transform>> models = GetTransform()->Children();
        if (models.size() != 1) throw Error(Name() + " needs exactly one child, its model");
        AdoptModel(models.front());
        BuildLevels();
        _initialized = true;
    }
    ApplyLevel();
}

void WeaponLodGroup::AdoptModel(const Ref<Transform>& model) {
    const Ref<MeshFilter> shape = model->GetComponent<MeshFilter>();
    if (!shape) throw Error("the model of " + Name() + " has no mesh");
    GetTransform()->SetLocalPosition(model->LocalPosition());
    GetTransform()->SetLocalRotation(model->LocalRotation());

    _activeLod = GetObject()->AddComponent<MeshFilter>();
    _activeLod->SetMesh(shape->GetMesh());
    _meshRenderers = {GetObject()->AddComponent<MeshRenderer>()};
    _meshRenderers[0]->SetMaterials(
        ComponentExtensions::GetRequiredComponent<MeshRenderer>(model)->Materials());
    for (const Ref<Transform>& part : model->Children()) {
        part->SetParent(GetTransform(), false);
        const Ref<MeshFilter> filter = part->GetComponent<MeshFilter>();
        if (!filter) continue;  // a point, such as the muzzle
        _activeLodChildren.push_back(filter);
        _meshRenderers.push_back(ComponentExtensions::GetRequiredComponent<MeshRenderer>(part));
    }
    // Destroy takes effect at the end of the frame. Until then, copies of the weapon must not include the
    // model.
    model->SetParent(nullptr);
    model->GetObject()->SetActive(false);
    Destroy(model->GetObject());
}

void WeaponLodGroup::BuildLevels() {
    _weaponLayers.clear();
    for (const int level : {FirstPersonLevel, ThirdPersonLevel})
        _weaponLayers.push_back({LoadMeshSet(level)});
}

LodMeshSet WeaponLodGroup::LoadMeshSet(int level) const {
    for (int detail = Quality::Current().maximumLevelOfDetail; detail >= 0; detail--) {
        if (const auto meshes = WeaponResources::LoadLodMeshes(_weaponId, level, detail)) return *meshes;
    }
    throw Error(Format("{0} has no meshes for level {1}", _weaponId, level));
}

void WeaponLodGroup::ApplyLevel() {
    const LodMeshSet& meshes = _weaponLayers[_level].MeshSet;
    if (!_activeLod) return;
    if (_isCombined) {
        _activeLod->SetMesh(meshes.AlternateMesh);
        return;
    }
    _activeLod->SetMesh(meshes.MainMesh);
    for (size_t i = 0; i < std::min(_activeLodChildren.size(), meshes.ChildMeshes.size()); i++) {
        _activeLodChildren[i]->SetMesh(meshes.ChildMeshes[i]);
    }
}

void WeaponLodGroup::SetLevel(int level) {
    CheckInitialized();
    if (level < 0 || size_t(level) >= _weaponLayers.size()) {
        Log::Of<WeaponLodGroup>().Error(
            Format("{0} has no level {2}, only {1} levels of detail", Name(), _weaponLayers.size(), level));
        return;
    }
    _level = level;
    ApplyLevel();
}

void WeaponLodGroup::ShowParts(bool areShown) {
    for (size_t i = 1; i < _meshRenderers.size(); i++) _meshRenderers[i]->SetEnabled(areShown);
}

void WeaponLodGroup::SetVisible(bool isVisible) {
    CheckInitialized();
    _meshRenderers[0]->SetEnabled(isVisible);
    ShowParts(isVisible && !_isCombined);
}

void WeaponLodGroup::Combine() {
    CheckInitialized();
    if (_isCombined) return;
    if (_meshRenderers[0]->IsEnabled()) ShowParts(false);
    _isCombined = true;
    ApplyLevel();
}

void WeaponLodGroup::Separate() {
    CheckInitialized();
    if (!_isCombined) return;
    if (_meshRenderers[0]->IsEnabled()) ShowParts(true);
    _isCombined = false;
    ApplyLevel();
}

void WeaponLodGroup::SetMaterial(const AssetRef<Material>& material) {
    CheckInitialized();
    for (const Ref<MeshRenderer>& renderer : _meshRenderers) renderer->SetMaterials({material});
}

void WeaponLodGroup::Rebuild() {
    CheckInitialized();
    BuildLevels();
    ApplyLevel();
}

}  // namespace Vornhelm::Tarnwick::Inventory

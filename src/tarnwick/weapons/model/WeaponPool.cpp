#include "tarnwick/weapons/model/WeaponPool.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/model/WeaponLodGroup.h"

namespace Vornhelm::Tarnwick::Inventory {

WeaponPool::WeaponPool(WeaponParametersList weapons, int poolSize, const Ref<Transform>& root)
    : _root(root), _weapons(std::move(weapons)) {
    if (!root) throw ArgumentNullError("the weapons of a match need a root");
    Initialize(poolSize);
}

OrderedMap<WeaponId, WeaponPrototype> WeaponPool::CreatePrototypes() {
    OrderedMap<WeaponId, WeaponPrototype> prototypes;
    for (const AssetRef<WeaponParameters>& weapon : _weapons) {
        const WeaponId id = weapon->Id();
        const Ref<SceneObject> model = Copy(WeaponResources::LoadModel(id), _root);
        ComponentExtensions::GetRequiredComponent<WeaponLodGroup>(model)->Initialize(id);
        model->SetActive(false);
        prototypes.Set(
            id, {id,
                 std::make_shared<const WeaponAssets>(weapon, WeaponResources::LoadAnimationParameters(id),
                                                      WeaponResources::LoadSoundParameters(id)),
                 model});
    }
    return prototypes;
}

WeaponPool::PoolEntry WeaponPool::Create(const WeaponId& id, WeaponPrototype& prototype) {
    const Ref<SceneObject> object = Copy(prototype.Template, _root);
    object->SetActive(true);
    ComponentExtensions::GetRequiredComponent<WeaponLodGroup>(object)->Initialize(id);
    const Type& type = WeaponSnapshotRegistry::GetControllerType(*prototype.Assets->Parameters());
    const auto weapon = object->AddComponent(type).As<WeaponController>();
    try {
        weapon->Setup(*prototype.Assets);
    } catch (...) {
        std::throw_with_nested(Error(Format("the weapon {0} could not be set up", id)));
    }
    weapon->SetVisible(false);
    return {weapon, id};
}

void WeaponPool::ReturnToPool(const Ref<WeaponController>& weapon) {
    weapon->OnReturnToPool();
    weapon->SetVisible(false);
    weapon->GetTransform()->SetParent(_root);
    KeyedObjectPool::ReturnToPool(weapon);
}

void WeaponPool::RebuildLods() {
    for (auto& [id, prototype] : Prototypes()) prototype.Template->GetComponent<WeaponLodGroup>()->Rebuild();
    for (const Ref<WeaponController>& weapon : GetAll()) weapon->LodGroup()->Rebuild();
}

}  // namespace Vornhelm::Tarnwick::Inventory

#include "tarnwick/weapons/drop/WeaponDropPool.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/drop/WeaponDropController.h"
#include "tarnwick/weapons/drop/WeaponDropParameters.h"
#include "tarnwick/weapons/model/WeaponLodGroup.h"

namespace Vornhelm::Tarnwick::Inventory {

WeaponDropPool::WeaponDropPool(std::vector<AssetRef<WeaponParameters>> weapons, int countPerWeapon,
                               AssetRef<WeaponDropParameters> dropParameters, const Ref<Transform>& parent)
    : _weapons(std::move(weapons)), _dropParameters(std::move(dropParameters)), _parent(parent) {
    if (!_dropParameters) throw ArgumentNullError("dropped weapons need their parameters");
    if (!parent) throw ArgumentNullError("dropped weapons need a parent");
    Initialize(countPerWeapon);
}

OrderedMap<WeaponId, DropPrototype> WeaponDropPool::CreatePrototypes() {
    OrderedMap<WeaponId, DropPrototype> prototypes;
    for (const AssetRef<WeaponParameters>& weapon : _weapons) {
        const Ref<SceneObject> model = Copy(WeaponResources::LoadModel(weapon->Id()), _parent);
        ComponentExtensions::GetRequiredComponent<WeaponLodGroup>(model)->Initialize(weapon->Id());
        model->SetActive(false);
        prototypes.Add(weapon->Id(), {weapon, model});
    }
    return prototypes;
}

WeaponDropPool::PoolEntry WeaponDropPool::Create(const WeaponId& id, DropPrototype& prototype) {
    const Ref<SceneObject> object = Copy(prototype.Template, _parent);
    object->SetName(Format("Dropped{0}", id));
    ComponentExtensions::GetRequiredComponent<WeaponLodGroup>(object)->Initialize(id);
    const auto drop = object->AddComponent<WeaponDropController>();
    drop->Setup(prototype.Parameters, _dropParameters);
    return {drop, id};
}

void WeaponDropPool::ReturnToPool(const Ref<WeaponDropController>& drop) {
    drop->OnReturnToPool();
    drop->GetObject()->SetActive(false);
    drop->GetTransform()->SetParent(_parent);
    KeyedObjectPool::ReturnToPool(drop);
}

void WeaponDropPool::RebuildLods() {
    for (auto& [id, prototype] : Prototypes()) prototype.Template->GetComponent<WeaponLodGroup>()->Rebuild();
    for (const Ref<WeaponDropController>& drop : GetAll()) drop->LodGroup()->Rebuild();
}

}  // namespace Vornhelm::Tarnwick::Inventory

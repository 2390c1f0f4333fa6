#pragma once

#include "tarnwick/core/KeyedObjectPool.h"
#include "tarnwick/weapons/WeaponAssets.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponController;

/// What all weapons of one id are made from: an inactive weapon, whose copies share its meshes.
struct WeaponPrototype {
    Inventory::WeaponId WeaponId{};
    std::shared_ptr<const WeaponAssets> Assets;
    Ref<SceneObject> Template;
};

/// The weapon objects of a match. The free ones hang invisibly below its root.
class WeaponPool : public KeyedObjectPool<WeaponId, Ref<WeaponController>, WeaponPrototype, WeaponId> {
  public:
    using WeaponParametersList = std::vector<AssetRef<WeaponParameters>>;

    /// ArgumentNullError without a root.
    WeaponPool(WeaponParametersList weapons, int poolSize, const Ref<Transform>& root);

    void ReturnToPool(const Ref<WeaponController>& weapon) override;
    /// KeyNotFoundError for a weapon that the match lacks.
    const AssetRef<WeaponParameters>& GetParameters(WeaponId id) {
        return Prototypes().At(id).Assets->Parameters();
    }
    const WeaponParametersList& Weapons() const { return _weapons; }
    /// The video settings allow another level of detail.
    void RebuildLods();

  protected:
    OrderedMap<WeaponId, WeaponPrototype> CreatePrototypes() override;
    PoolEntry Create(const WeaponId& id, WeaponPrototype& prototype) override;
    void ConfigureObject(const Ref<WeaponController>&, WeaponId&, WeaponPrototype&) override {}
    void ConfigurePrototype(WeaponPrototype&) override {}

  private:
    const Ref<Transform> _root;
    const WeaponParametersList _weapons;
};

}  // namespace Vornhelm::Tarnwick::Inventory

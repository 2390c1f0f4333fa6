#pragma once

#include "tarnwick/core/KeyedObjectPool.h"
#include "tarnwick/weapons/WeaponAssets.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponController;

/// What weapons with the same id are created from: their assets, and an inactive model to copy.
struct WeaponPrototype {
    Inventory::WeaponId WeaponId{};
    std::shared_ptr<const WeaponAssets> Assets;
    Ref<SceneObject> Template;
};

/// The weapon objects of a match. Free ones are invisible children of `root`.
class WeaponPool : public KeyedObjectPool<WeaponId, Ref<WeaponController>, WeaponPrototype, WeaponId> {
  public:
    using WeaponParametersList = std::vector<AssetRef<WeaponParameters>>;

    /// Throws ArgumentNullError if there is no root.
    WeaponPool(WeaponParametersList weapons, int poolSize, const Ref<Transform>& root);

    void ReturnToPool(const Ref<WeaponController>& weapon) override;
    /// Throws KeyNotFoundError if the match does not have this weapon.
    const AssetRef<WeaponParameters>& GetParameters(WeaponId id) {
        return Prototypes().At(id).Assets->Parameters();
    }
    const WeaponParametersList& Weapons() const { return _weapons; }
    /// Called when the model quality in the video settings has changed.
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

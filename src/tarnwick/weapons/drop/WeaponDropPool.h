#pragma once

#include "tarnwick/core/KeyedObjectPool.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponDropController;
class WeaponDropParameters;

/// What all dropped weapons of one id are made from: an inactive model.
struct DropPrototype {
    AssetRef<WeaponParameters> Parameters;
    Ref<SceneObject> Template;
};

/// The objects that lie on the ground of a match as weapons. The free ones hang inactively below its parent.
class WeaponDropPool : public KeyedObjectPool<WeaponId, Ref<WeaponDropController>, DropPrototype, WeaponId> {
  public:
    /// ArgumentNullError without parameters or parent.
    WeaponDropPool(std::vector<AssetRef<WeaponParameters>> weapons, int countPerWeapon,
                   AssetRef<WeaponDropParameters> dropParameters, const Ref<Transform>& parent);

    void ReturnToPool(const Ref<WeaponDropController>& drop) override;
    /// Whether such weapons can lie on the ground of this match.
    bool Contains(WeaponId id) { return Prototypes().Contains(id); }
    /// KeyNotFoundError for others.
    const AssetRef<WeaponParameters>& GetParameters(WeaponId id) { return Prototypes().At(id).Parameters; }
    /// The video settings allow another level of detail.
    void RebuildLods();

  protected:
    OrderedMap<WeaponId, DropPrototype> CreatePrototypes() override;
    PoolEntry Create(const WeaponId& id, DropPrototype& prototype) override;
    void ConfigureObject(const Ref<WeaponDropController>&, WeaponId&, DropPrototype&) override {}
    void ConfigurePrototype(DropPrototype&) override {}

  private:
    const std::vector<AssetRef<WeaponParameters>> _weapons;
    const AssetRef<WeaponDropParameters> _dropParameters;
    const Ref<Transform> _parent;
};

}  // namespace Vornhelm::Tarnwick::Inventory

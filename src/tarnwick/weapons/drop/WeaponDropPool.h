#pragma once

#include "tarnwick/core/KeyedObjectPool.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponDropController;
class WeaponDropParameters;

/// The template for all dropped weapons with the same id: an inactive model.
struct DropPrototype {
    AssetRef<WeaponParameters> Parameters;
    Ref<SceneObject> Template;
};

/// The objects for weapons on the ground of a match. Free ones are inactive children of `parent`.
class WeaponDropPool : public KeyedObjectPool<WeaponId, Ref<WeaponDropController>, DropPrototype, WeaponId> {
  public:
    /// Throws ArgumentNullError if there are no parameters or no parent.
    WeaponDropPool(std::vector<AssetRef<WeaponParameters>> weapons, int countPerWeapon,
                   AssetRef<WeaponDropParameters> dropParameters, const Ref<Transform>& parent);

    void ReturnToPool(const Ref<WeaponDropController>& drop) override;
    /// Whether this weapon can be dropped in this match.
    bool Contains(WeaponId id) { return Prototypes().Contains(id); }
    /// Throws KeyNotFoundError if the weapon cannot be dropped in this match.
    const AssetRef<WeaponParameters>& GetParameters(WeaponId id) { return Prototypes().At(id).Parameters; }
    /// Called when the video settings have changed the level of detail.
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

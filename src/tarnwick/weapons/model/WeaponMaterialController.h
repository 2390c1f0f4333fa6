#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/inventory/WeaponId.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponLodGroup;

/// Dresses a weapon in its skin, as soon as that is loaded; in its plain look until then.
class WeaponMaterialController : public Component {
    REFLECTED(WeaponMaterialController, Component)

  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;

    /// Once, when the object is made.
    void SetWeapon(WeaponId id);
    /// Each time it is handed out; None is the plain look.
    void Initialize(InventoryItemId skinId) { _skinId = skinId; }
    /// After each change of the level of detail.
    void Refresh();
    /// A skin has been loaded for a level of detail. False when it is not the one that this weapon needs.
    bool TryApply(InventoryItemId skinId, int level);
    void OnReturnToPool();

    Inventory::WeaponId WeaponId() const { return _weaponId; }
    InventoryItemId SkinId() const { return _skinId; }
    const Ref<WeaponLodGroup>& LodGroup() const { return _lodGroup; }

  private:
    Inventory::WeaponId _weaponId{};
    InventoryItemId _skinId{};
    Ref<WeaponLodGroup> _lodGroup;
};

}  // namespace Vornhelm::Tarnwick::Inventory

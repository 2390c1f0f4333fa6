#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/inventory/WeaponId.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponLodGroup;

/// Applies a weapon's skin as soon as it is loaded. Until then, the weapon has its plain look.
class WeaponMaterialController : public Component {
    REFLECTED(WeaponMaterialController, Component)

  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;

    /// Called once, when the object is created.
    void SetWeapon(WeaponId id);
    /// Called each time the weapon is handed out. None means the plain look.
    void Initialize(InventoryItemId skinId) { _skinId = skinId; }
    /// Called after each change of the skin, the level of detail or the material quality.
    void Refresh();
    /// Called when a skin has been loaded for a level of detail. Returns false if this weapon needs a
    /// different skin or level.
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

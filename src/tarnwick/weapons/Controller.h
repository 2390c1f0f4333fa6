#pragma once

#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/player/ViewMode.h"
#include "tarnwick/weapons/WeaponAssets.h"

namespace Vornhelm::Tarnwick::Player {
class BipedMap;
}

namespace Vornhelm::Tarnwick::Inventory {

class WeaponMap;

/// Base of the components that stand beside a WeaponController and follow the weapon through its life: its
/// animation, its sounds. The controller calls each of these operations on all of them, in their order.
///
/// What names the holder can be read between Bind and the return to the pool only; outside of that it raises
/// InvalidOperationError.
class Controller : public Component {
    REFLECTED(Controller, Component)

  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;

    // --- Life of the weapon, in this order ---

    /// Once, when the pool makes the weapon.
    virtual void Setup(const WeaponAssets& assets);
    /// Each time it is handed out.
    virtual void Initialize(InventoryItemId skinId) { _skinId = skinId; }
    virtual void SetPlayerTransform(const Ref<Transform>& player) { _playerTransform = player; }
    /// Also when the holder's view changes. ArgumentError for None.
    virtual void SetViewMode(Player::ViewMode viewMode);
    virtual void SetBipedMap(const Ref<Player::BipedMap>& map) { _bipedMap = map; }
    /// Into the hand, and out of it.
    virtual void Take() {}
    virtual void Put() {}
    virtual void OnReturnToPool();

    // --- What it knows ---

    Player::ViewMode ViewMode() const;
    bool IsFps() const { return ViewMode() == Player::ViewMode::FPS; }
    InventoryItemId SkinId() const { return _skinId; }
    Inventory::WeaponId WeaponId() const { return _parameters->Id(); }
    const AssetRef<WeaponParameters>& Parameters() const { return _parameters; }
    Ref<Inventory::WeaponMap> WeaponMap() const;
    Ref<Player::BipedMap> BipedMap() const;
    Ref<Transform> PlayerTransform() const;

  private:
    AssetRef<WeaponParameters> _parameters;
    InventoryItemId _skinId{};
    Player::ViewMode _viewMode{};
    Ref<Player::BipedMap> _bipedMap;
    Ref<Inventory::WeaponMap> _weaponMap;
    Ref<Transform> _playerTransform;
};

}  // namespace Vornhelm::Tarnwick::Inventory

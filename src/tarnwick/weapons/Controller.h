#pragma once

#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/player/ViewMode.h"
#include "tarnwick/weapons/WeaponAssets.h"

namespace Vornhelm::Tarnwick::Player {
class BipedMap;
}

namespace Vornhelm::Tarnwick::Inventory {

class WeaponMap;

/// The base of the components next to a WeaponController that follow the weapon through its life: its
/// animation, its sounds. The controller calls the functions of the weapon's life on all of them.
///
/// The getters for the holder only work between WeaponController::Bind and the return to the pool; otherwise
/// they throw InvalidOperationError.
class Controller : public Component {
    REFLECTED(Controller, Component)

  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;

    // --- The weapon's life, in this order ---

    /// Called once, when the pool creates the weapon.
    virtual void Setup(const WeaponAssets& assets);
    /// Called each time the weapon is handed out.
    virtual void Initialize(InventoryItemId skinId) { _skinId = skinId; }
    virtual void SetPlayerTransform(const Ref<Transform>& player) { _playerTransform = player; }
    /// Also called when the holder's view changes. Throws ArgumentError for None.
    virtual void SetViewMode(Player::ViewMode viewMode);
    virtual void SetBipedMap(const Ref<Player::BipedMap>& map) { _bipedMap = map; }
    /// Called when the holder takes the weapon in hand, and when they put it away.
    virtual void Take() {}
    virtual void Put() {}
    virtual void OnReturnToPool();

    // --- Properties ---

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

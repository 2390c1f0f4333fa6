#pragma once

#include "tarnwick/core/GameEvent.h"
#include "tarnwick/core/Singleton.h"
#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponController;
class WeaponPool;

/// Hands out the weapons of a match and takes them back. They are created while the match loads; more are
/// only created when all weapons of a kind are in use.
class WeaponManager : public LazySingleton<WeaponManager> {
    REFLECTED(WeaponManager, LazySingleton<WeaponManager>)

  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;
    using WeaponParametersList = std::vector<AssetRef<WeaponParameters>>;

    WeaponManager();
    ~WeaponManager() override;

    // --- Set-up. Using weapons before Create, or calling Create twice, throws InvalidOperationError. ---

    /// Creates `poolSize` objects of each weapon, and twice as many knives, because everybody has one.
    /// Matches pass the size of a team.
    void Create(WeaponParametersList weapons, int poolSize);
    /// Calls Create with all existing weapons and a `poolSize` of 1, for tools and test scenes.
    void CreateDefault();
    /// Creates more objects until `count` are free, for a weapon with which everybody starts.
    void Reserve(WeaponId id, int count);
    /// Sets whether guns that are handed out from now on never run out of reserve rounds.
    void SetFixedReserve(bool isFixed) { _fixedReserve = isFixed; }

    // --- Handing out. Weapons are invisible until their holder binds and takes them. ---

    Ref<WeaponController> Get(WeaponId id, InventoryItemId skinId);
    /// Uses the skin that the local player has chosen for the weapon.
    Ref<WeaponController> GetWithEquippedSkin(WeaponId id) { return Get(id, GetEquippedSkinId(id)); }
    /// The plain knife with which players spawn.
    Ref<WeaponController> GetKnife() { return Get(WeaponId::Knife, InventoryItemId::None); }
    void Return(const Ref<WeaponController>& weapon);

    // --- The match's weapons ---

    const WeaponParametersList& Weapons() const;
    const AssetRef<WeaponParameters>& GetParameters(WeaponId id) const;
    /// Returns None if the local player has chosen no skin.
    InventoryItemId GetEquippedSkinId(WeaponId id) const;
    /// Throws InvalidOperationError if the match has no gun of these categories.
    WeaponId RandomGunId(const std::vector<GunCategory>& categories) const;

    // --- Events ---

    /// Invoked when the local player fires.
    GameEvent<Ref<WeaponController>> ShotFired;
    /// Invoked when the local player gets a weapon, and when any player spawns with the knife.
    GameEvent<Ref<WeaponController>> WeaponSet;
    void RaiseShotFired(const Ref<WeaponController>& gun) { ShotFired.Invoke(gun); }
    void RaiseWeaponSet(const Ref<WeaponController>& weapon) { WeaponSet.Invoke(weapon); }

  protected:
    void WhenDestroyed() override;

  private:
    WeaponPool& Pool() const;
    void OnModelLodChanged();
    void OnMaterialQualityChanged();

    bool _fixedReserve = false;
    std::unique_ptr<WeaponPool> _pool;
};

}  // namespace Vornhelm::Tarnwick::Inventory

#pragma once

#include "tarnwick/core/GameEvent.h"
#include "tarnwick/core/Singleton.h"
#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponController;
class WeaponPool;

/// Hands out the weapons of a match and takes them back. All are made while the match loads; another one is
/// made only when all of its kind are in use.
class WeaponManager : public LazySingleton<WeaponManager> {
    REFLECTED(WeaponManager, LazySingleton<WeaponManager>)

  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;
    using WeaponParametersList = std::vector<AssetRef<WeaponParameters>>;

    WeaponManager();
    ~WeaponManager() override;

    // --- Set-up. InvalidOperationError for a second one, and for everything below without one. ---

    /// So many objects of each weapon are made at once, as for a team; and for both teams of the knife, which
    /// everybody has.
    void Create(WeaponParametersList weapons, int poolSize);
    /// One of each weapon that there is, for tools and test scenes.
    void CreateDefault();
    /// Makes further ones until so many are free, for a weapon that more than a team may hold.
    void Reserve(WeaponId id, int count);
    /// Guns that are handed out from now on never run out of reserve rounds.
    void SetFixedReserve(bool isFixed) { _fixedReserve = isFixed; }

    // --- Handing out. The weapon is invisible until its holder binds and takes it. ---

    Ref<WeaponController> Get(WeaponId id, InventoryItemId skinId);
    /// With the skin that the local player has chosen for it.
    Ref<WeaponController> GetWithEquippedSkin(WeaponId id) { return Get(id, GetEquippedSkinId(id)); }
    /// The plain one with which every life begins.
    Ref<WeaponController> GetKnife() { return Get(WeaponId::Knife, InventoryItemId::None); }
    void Return(const Ref<WeaponController>& weapon);

    // --- What there is ---

    const WeaponParametersList& Weapons() const;
    const AssetRef<WeaponParameters>& GetParameters(WeaponId id) const;
    /// None when he has chosen none.
    InventoryItemId GetEquippedSkinId(WeaponId id) const;
    /// InvalidOperationError when the match has no gun of these categories.
    WeaponId RandomGunId(const std::vector<GunCategory>& categories) const;

    // --- News ---

    /// The local player has fired.
    GameEvent<Ref<WeaponController>> ShotFired;
    /// A weapon has come into somebody's slot.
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

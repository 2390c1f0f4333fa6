#pragma once

#include <deque>
#include <map>

#include "tarnwick/core/Singleton.h"
#include "tarnwick/inventory/ItemDefinitions.h"
#include "tarnwick/weapons/WeaponParameters.h"
#include "tarnwick/weapons/model/WeaponMaterial.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponLodGroup;
class WeaponMaterialController;

/// Loads the materials that weapons share. In first person, the local player's equipped skins are available
/// from the start. All others are loaded one by one, and their weapons have the plain look until then.
class WeaponMaterialManager : public LazySingleton<WeaponMaterialManager> {
    REFLECTED(WeaponMaterialManager, LazySingleton<WeaponMaterialManager>)

  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;
    using SkinRef = AssetRef<Main::Inventory::SkinDefinition>;
    using ControllerRef = Ref<WeaponMaterialController>;

    // --- Set-up ---

    void Initialize(const std::vector<AssetRef<WeaponParameters>>& weapons, const std::vector<SkinRef>& skins,
                    std::map<WeaponId, SkinRef> equippedSkins);
    /// Called when the video settings require another quality. Afterwards, every weapon has to be refreshed.
    void Reload();

    // --- Properties ---

    /// Returns None if the local player has chosen no skin.
    InventoryItemId GetEquippedSkinId(WeaponId id) const;

    // --- Loading and applying materials ---

    bool IsLoaded(const WeaponMaterialController& controller) const;
    /// Applies the skin if it is loaded, otherwise the plain look.
    void Apply(const WeaponMaterialController& controller) const;
    void ApplyBase(const WeaponMaterialController& controller) const;
    void ApplyWeaponMaterial(const Ref<WeaponLodGroup>& group, WeaponId id) const;
    /// Notifies the controller when its skin has been loaded.
    void AddWaiting(const ControllerRef& controller);
    void RemoveWaiting(const ControllerRef& controller) { std::erase(_waitingControllers, controller); }
    void RequestSkinMaterial(const WeaponMaterialController& controller);

  protected:
    void WhenDestroyed() override;

  private:
    /// A skin in a level of detail: 0 in first person, 1 seen from outside.
    struct SkinMaterialRequest {
        SkinRef skin;
        int level = 0;
        bool operator==(const SkinMaterialRequest&) const = default;
    };

    int Tier(int level) const;
    static std::string PathOf(const SkinRef& skin, int tier);
    Routine LoadQueueRoutine();
    void ApplyToWaiting(const SkinMaterialRequest& request);
    void ApplyAnisoLevel() const;
    void OnAnisoFilteringChanged() { ApplyAnisoLevel(); }

    std::vector<AssetRef<WeaponParameters>> _weapons;
    OrderedMap<InventoryItemId, SkinRef> _skinsById;
    std::map<WeaponId, SkinRef> _equippedSkins;
    std::array<std::map<InventoryItemId, AssetRef<Material>>, 2> _skinMaterials;   // by level
    std::array<std::map<WeaponId, AssetRef<WeaponMaterial>>, 2> _weaponMaterials;  // by level
    std::deque<SkinMaterialRequest> _loadQueue;  // the first one is being loaded
    std::vector<ControllerRef> _waitingControllers;
};

}  // namespace Vornhelm::Tarnwick::Inventory

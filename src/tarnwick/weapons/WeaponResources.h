#pragma once

#include "tarnwick/core/LodMeshSet.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/inventory/ItemDefinitions.h"
#include "tarnwick/weapons/WeaponParameters.h"
#include "tarnwick/weapons/WeaponSoundParameters.h"
#include "tarnwick/weapons/model/WeaponMaterial.h"

namespace Vornhelm::Tarnwick::Inventory {

/// Loads a weapon's assets by the name of its id: Weapons/M4/M4, Weapons/M4/M4_Sound and so on. Callers have
/// to keep what they need, because unused assets may be unloaded. Throws ResourceNotFoundException with the
/// path if an asset is missing.
class WeaponResources {
  public:
    using ParametersRef = AssetRef<WeaponParameters>;

    /// Whether it is an ordinary weapon, and not the bomb or the kit that defuses it.
    static bool IsRegularWeapon(WeaponId id) { return int(id) < 100; }
    /// Returns all regular weapons, ordered by number.
    static std::vector<WeaponId> GetWeaponIds();

    // --- Parameters ---

    static ParametersRef LoadParameters(WeaponId id) {
        return ResourceLoader::Load<WeaponParameters>(BasePath(id));
    }
    static std::vector<ParametersRef> LoadParametersOfIds(const std::vector<WeaponId>& ids);
    static std::vector<ParametersRef> LoadAllParameters() { return LoadParametersOfIds(GetWeaponIds()); }
    /// Includes the bomb and the kit.
    static std::vector<ParametersRef> LoadAllParametersInFolder();
    /// Starts loading the regular weapons in the background, so that LoadAllParameters does not stall the
    /// game later.
    static void PrepareAllParameters();

    static AssetRef<Animation::WeaponAnimationParameters> LoadAnimationParameters(WeaponId id) {
        return ResourceLoader::Load<Animation::WeaponAnimationParameters>(BasePath(id) + "_Animation");
    }
    static AssetRef<WeaponSoundParameters> LoadSoundParameters(WeaponId id) {
        return ResourceLoader::Load<WeaponSoundParameters>(BasePath(id) + "_Sound");
    }
    /// Loads a weapon's additional parameters, such as the bomb's.
    template <class T>
    static auto Load(WeaponId id) {
        return ResourceLoader::Load<T>(BasePath(id) + "_Extended");
    }

    // --- Looks ---

    static Ref<SceneObject> LoadModel(WeaponId id);

    /// `tier` is the quality, from 0 to 3. Weapons that are seen from outside always use 0.
    static AssetRef<WeaponMaterial> LoadMaterial(WeaponId id, int tier) {
        return ResourceLoader::Load<WeaponMaterial>(Format("{0}_Material{1}", BasePath(id), tier));
    }

    /// Returns the meshes of a group (0: in first person, 1: seen from outside) in a level of detail, or
    /// nullopt if the group does not have that level.
    static std::optional<LodMeshSet> LoadLodMeshes(WeaponId id, int group, int level);

    // --- Icon and name, with or without a skin ---

    static AssetRef<Sprite> GetIcon(const WeaponParameters& parameters,
                                    const Main::Inventory::SkinDefinition* skin);
    static std::string GetDisplayName(const WeaponParameters& parameters,
                                      const Main::Inventory::SkinDefinition* skin);

  private:
    static std::string BasePath(WeaponId id) { return Format("Weapons/{0}/{0}", id); }
};

}  // namespace Vornhelm::Tarnwick::Inventory

#pragma once

#include "tarnwick/core/LodMeshSet.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/inventory/ItemDefinitions.h"
#include "tarnwick/weapons/WeaponParameters.h"
#include "tarnwick/weapons/WeaponSoundParameters.h"
#include "tarnwick/weapons/model/WeaponMaterial.h"

namespace Vornhelm::Tarnwick::Inventory {

/// Finds what belongs to a weapon by the name of its id: assets/Weapons/M4/M4 and its neighbours. Nothing is
/// kept: callers hold what they have loaded. What is missing raises ResourceNotFoundException with its path.
class WeaponResources {
  public:
    using ParametersRef = AssetRef<WeaponParameters>;

    /// Whether players buy, carry and drop it: all but the bomb and the kit that defuses it.
    static bool IsRegularWeapon(WeaponId id) { return int(id) < 100; }
    /// All regular weapons by their numbers.
    static std::vector<WeaponId> GetWeaponIds();

    // --- Parameters ---

    static ParametersRef LoadParameters(WeaponId id) {
        return ResourceLoader::Load<WeaponParameters>(BasePath(id));
    }
    static std::vector<ParametersRef> LoadParametersOfIds(const std::vector<WeaponId>& ids);
    static std::vector<ParametersRef> LoadAllParameters() { return LoadParametersOfIds(GetWeaponIds()); }
    /// The bomb and the kit too.
    static std::vector<ParametersRef> LoadAllParametersInFolder();
    /// Lets the calls above find them loaded later, without holding up the game now.
    static void PrepareAllParameters();

    static AssetRef<Animation::WeaponAnimationParameters> LoadAnimationParameters(WeaponId id) {
        return ResourceLoader::Load<Animation::WeaponAnimationParameters>(BasePath(id) + "_Animation");
    }
    static AssetRef<WeaponSoundParameters> LoadSoundParameters(WeaponId id) {
        return ResourceLoader::Load<WeaponSoundParameters>(BasePath(id) + "_Sound");
    }
    /// What only one kind of weapon has.
    template <class T>
    static auto Load(WeaponId id) {
        return ResourceLoader::Load<T>(BasePath(id) + "_Extended");
    }

    // --- Looks ---

    static Ref<SceneObject> LoadModel(WeaponId id);

    /// In a quality from 0, which others' weapons always wear, to 3.
    static AssetRef<WeaponMaterial> LoadMaterial(WeaponId id, int tier) {
        return ResourceLoader::Load<WeaponMaterial>(Format("{0}_Material{1}", BasePath(id), tier));
    }

    /// The meshes of a group (0 in the own hands, 1 seen from outside) in a level of detail; none when it has
    /// no such level.
    static std::optional<LodMeshSet> LoadLodMeshes(WeaponId id, int group, int level);

    // --- What players see and read, with a skin or without ---

    static AssetRef<Sprite> GetIcon(const WeaponParameters& parameters,
                                    const Main::Inventory::SkinDefinition* skin);
    static std::string GetDisplayName(const WeaponParameters& parameters,
                                      const Main::Inventory::SkinDefinition* skin);

  private:
    static std::string BasePath(WeaponId id) { return Format("Weapons/{0}/{0}", id); }
};

}  // namespace Vornhelm::Tarnwick::Inventory

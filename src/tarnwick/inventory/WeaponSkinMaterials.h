#pragma once

#include "engine/drawing/Material.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/inventory/ItemDefinitions.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The materials of weapon skins. Each skin has one for each quality, in assets/Skins.yaml.
class WeaponSkinMaterials {
  public:
    using Request = std::shared_ptr<Assets::Request>;

    static std::string GetHighMaterialPath(const SkinDefinition& skin) { return Path(skin, "_High"); }

    // --- Throws ResourceNotFoundException if the material is missing ---

    static AssetRef<Material> LoadHigh(const SkinDefinition& skin) { return Load(skin, "_High"); }
    static AssetRef<Material> LoadMedium(const SkinDefinition& skin) { return Load(skin, "_Medium"); }
    static AssetRef<Material> LoadLow(const SkinDefinition& skin) { return Load(skin, "_Low"); }
    static AssetRef<Material> LoadVeryLow(const SkinDefinition& skin) { return Load(skin, "_Lowest"); }

    // --- Completes without an asset if the material is missing ---

    static Request LoadHighAsync(const SkinDefinition& skin) { return LoadAsync(skin, "_High"); }
    static Request LoadMediumAsync(const SkinDefinition& skin) { return LoadAsync(skin, "_Medium"); }
    static Request LoadLowAsync(const SkinDefinition& skin) { return LoadAsync(skin, "_Low"); }
    static Request LoadVeryLowAsync(const SkinDefinition& skin) { return LoadAsync(skin, "_Lowest"); }

    /// The qualities are _High, _Medium, _Low and _Lowest.
    static std::string Path(const SkinDefinition& skin, const char* quality) {
        return "Skins/" + skin.Name() + "/" + skin.Name() + quality;
    }

  private:
    static AssetRef<Material> Load(const SkinDefinition& skin, const char* quality) {
        return ResourceLoader::Load<Material>(Path(skin, quality));
    }
    static Request LoadAsync(const SkinDefinition& skin, const char* quality) {
        return ResourceLoader::LoadAsync<Material>(Path(skin, quality));
    }
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

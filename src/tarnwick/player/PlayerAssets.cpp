#include "tarnwick/player/PlayerAssets.h"

#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerNames.h"
#include "tarnwick/settings/VideoSettingsStore.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(ArmsMaterial, _material)

namespace {

const char* ArmsSuffix(Settings::Video::QualityLevel quality) {
    using enum Settings::Video::QualityLevel;
    if (quality >= High) return PlayerPaths::ArmsHigh;
    if (quality == Medium) return PlayerPaths::ArmsMedium;
    return quality == Low ? PlayerPaths::ArmsLow : PlayerPaths::ArmsVeryLow;
}

}  // namespace

Ref<PlayerController> PlayerAssets::LoadPlayerPrototype() {
    return ResourceLoader::Load<PlayerController>(PlayerPaths::Prototype);
}
Ref<BipedMap> PlayerAssets::LoadArmsModel(const std::string& armsName) {
    return ResourceLoader::Load<BipedMap>(Format(PlayerPaths::Arms, armsName));
}
AssetRef<ArmsMaterial> PlayerAssets::LoadArmsMaterial(const std::string& armsName) {
    const auto quality = Settings::VideoSettingsStore::Instance().MaterialQuality();
    return ResourceLoader::Load<ArmsMaterial>(Format(PlayerPaths::Arms, armsName) + ArmsSuffix(quality));
}
OrderedMap<std::string, Ref<BipedMap>> PlayerAssets::LoadCharacterModels(const PlayerCharacters& characters) {
    OrderedMap<std::string, Ref<BipedMap>> models;
    for (const std::string& skin : characters.skins) {
        models.Set(
            skin, ResourceLoader::Load<BipedMap>(Format(PlayerPaths::Character, characters.character, skin)));
    }
    return models;
}

std::string PlayerAssets::MakeModelId(Game::Team team, const std::string& skin) {
    return EnumName(team) + "_" + skin;
}

PlayerAssets::Model PlayerAssets::ParseModelId(const std::string& id) {
    const size_t end = id.find('_');
    if (end == std::string::npos || id.find('_', end + 1) != std::string::npos) {
        throw InvalidOperationError("'" + id + "' is not the name of a player's model");
    }
    const auto* const team = EnumTableOf(Game::Team{}).Find(std::string_view(id).substr(0, end), false);
    if (!team) throw ArgumentError("the model '" + id + "' belongs to no team");
    return {Game::Team(team->number), id.substr(end + 1)};
}

}  // namespace Vornhelm::Tarnwick::Player

#include "tarnwick/game/GameMode.h"

#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameMode, _controller)

int GameMode::GetMaxPlayers() const {
    return _controller->MaxPlayers();
}

void GameMode::WhenLoaded() {
    _localizedName = GameModes::GetLocalizedName(Name());
    _localizedDescription = GameModes::GetLocalizedDescription(Name());
    const auto onOrOff = [](bool isOn) { return isOn ? "On" : "Off"; };
    _localizedSettings = {onOrOff(_controller->FriendlyFireOn()), onOrOff(_controller->TeamCollisionOn())};
}

std::vector<std::string> GameModes::Names() {
    return Assets::NamesIn("GameModes");
}
AssetRef<GameMode> GameModes::Load(const std::string& name) {
    return ResourceLoader::Load<GameMode>("GameModes/" + name);
}
std::string GameModes::GetLocalizedName(const std::string& name) {
    return LocalizationTerms::Get("Mode." + name).value_or("");
}
std::string GameModes::GetLocalizedDescription(const std::string& name) {
    return LocalizationTerms::Get("Mode." + name + ".Description").value_or("");
}
AssetRef<Sprite> GameModes::GetPicture(const std::string& name) {
    return ResourceLoader::Load<Sprite>("Pictures/Modes/" + name);
}

}  // namespace Vornhelm::Tarnwick::Game

#include "tarnwick/game/LevelDefinition.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "tarnwick/core/ResourceLoader.h"

namespace Vornhelm::Tarnwick {

namespace Player {
FIELDS(PlayerCharacters, character, skins)
}

namespace Level {

FIELDS(LevelSchema, _texture, _cameraPosition, _cameraSize)
FIELDS(LevelDefinition, _displayName, _previewImage, _fullScreenImage, _schema, _sceneName, _gameModes,
       _ctArms, _ctCharacters, _trArms, _trCharacters)

namespace {

constexpr const char* Folder = "Levels";

template <class Test>
std::vector<LevelRef> Filter(Test test) {
    std::vector<LevelRef> levels = ResourceLoader::LoadAll<LevelDefinition>(Folder);
    std::erase_if(levels,
                  [&](const LevelRef& level) { return !LevelCatalog::IsValid(*level) || !test(*level); });
    return levels;
}

bool Contains(const std::vector<std::string>& names, const std::string& name) {
    return std::find(names.begin(), names.end(), name) != names.end();
}

}  // namespace

bool LevelCatalog::IsValid(const LevelDefinition& level) {
    return !level.GetSceneName().empty() && !level.GetCtCharacters().skins.empty() &&
           !level.GetTrCharacters().skins.empty();
}

std::vector<LevelRef> LevelCatalog::LoadAll() {
    return Filter([](const LevelDefinition&) { return true; });
}
void LevelCatalog::Prepare() {
    for (const std::string& path : Assets::List(Folder)) ResourceLoader::LoadAsync<LevelDefinition>(path);
}
std::vector<LevelRef> LevelCatalog::FindByNames(const std::vector<std::string>& names) {
    if (names.empty()) return {};
    return Filter([&](const LevelDefinition& level) { return Contains(names, level.Name()); });
}
std::vector<LevelRef> LevelCatalog::FindByMode(const std::string& mode) {
    return Filter([&](const LevelDefinition& level) { return Contains(level.GetGameModes(), mode); });
}

LevelRef LevelCatalog::RandomLevelOfMode(const std::string& mode) {
    const std::vector<LevelRef> levels = FindByMode(mode);
    if (levels.empty()) throw IndexOutOfRangeError("no level lists '" + mode + "' in its _gameModes");
    return levels[size_t(Random::Shared().Int(0, int(levels.size())))];
}

LevelRef LevelCatalog::FindByName(const std::string& name) {
    const LevelRef level = ResourceLoader::Load<LevelDefinition>(std::string(Folder) + "/" + name);
    if (!IsValid(*level)) {
        throw ArgumentError("the level '" + name + "' lacks _sceneName, _ctCharacters or _trCharacters");
    }
    return level;
}

}  // namespace Level
}  // namespace Vornhelm::Tarnwick

#include "tarnwick/game/MatchFiles.h"

#include <algorithm>

#include "engine/drawing/Texture.h"
#include "engine/scene/Assets.h"
#include "engine/scene/ReadAhead.h"

namespace Vornhelm::Tarnwick::Game {

namespace {

/// In the order in which a match needs them.
const std::vector<std::string> Folders = {"Levels",        "Textures",       "Effects",
                                          "Weapons",       "Player",         "Sounds/Guns",
                                          "Sounds/Player", "Sounds/Weapons", "Sounds/Effects",
                                          "Sounds/Knives", "Pictures/Hud",   "Pictures/Controls"};

/// Leaves out the icons in Pictures/Menu, which dialogs and views of a match also show.
std::vector<Engine::AssetRef<Engine::Texture>> MenuPictures() {
    auto pictures = Engine::Assets::InMemory<Engine::Texture>();
    std::erase_if(pictures, [](const auto& picture) {
        constexpr const char* folders[] = {"Skins", "Modes", "Items", "Levels", "Collections"};
        return std::ranges::none_of(folders, [&](const std::string& folder) {
            return picture->Path().starts_with("Pictures/" + folder + "/");
        });
    });
    return pictures;
}

}  // namespace

void MatchFiles::FetchFromDisk() {
    Engine::FetchFromDisk(Folders);
}

void MatchFiles::ReadAhead() {
    if (_reading) return;
    _reading = Engine::ReadAhead(Folders);
}

void MatchFiles::DropMenuPictures() {
    for (const auto& picture : MenuPictures()) picture->DropPixels();
}

void MatchFiles::FetchMenuPictures() {
    for (const auto& picture : MenuPictures()) picture->FetchPixels();
}

}  // namespace Vornhelm::Tarnwick::Game

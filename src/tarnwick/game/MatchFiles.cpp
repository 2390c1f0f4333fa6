#include "tarnwick/game/MatchFiles.h"

#include "engine/scene/ReadAhead.h"

namespace Vornhelm::Tarnwick::Game {

void MatchFiles::ReadAhead() {
    if (_reading) return;
    // In the order in which they are needed.
    _reading = Engine::ReadAhead({"Levels", "Textures", "Effects", "Weapons", "Player", "Sounds/Guns",
                                  "Sounds/Player", "Sounds/Weapons", "Sounds/Effects", "Sounds/Knives",
                                  "Pictures/Hud", "Pictures/Controls"});
}

}  // namespace Vornhelm::Tarnwick::Game

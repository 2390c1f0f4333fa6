#pragma once

#include <string>
#include <vector>

#include "engine/scene/Type.h"

namespace Vornhelm::Tarnwick::Player {

/// A team's character and the skins that it comes in.
struct PlayerCharacters {
    RECORD(PlayerCharacters)
    std::string character;
    std::vector<std::string> skins;
};

}  // namespace Vornhelm::Tarnwick::Player

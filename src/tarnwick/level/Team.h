#pragma once

#include <cstdint>

#include "engine/runtime/Enum.h"
#include "engine/runtime/Error.h"

namespace Vornhelm::Tarnwick::Game {

/// A player's team. In defuse, the raiders (Tr) plant the bomb, and the guards (Ct) defuse it.
enum class Team : uint8_t { None = 0, Tr = 1, Ct = 2 };
ENUM_NAMES(Team, None, Tr, Ct)

struct TeamExtensions {
    /// Throws ArgumentError for a player without a team.
    static Team Opposite(Team team) {
        if (team == Team::None) throw Engine::ArgumentError("a player without a team has no opponents");
        return team == Team::Ct ? Team::Tr : Team::Ct;
    }
};

}  // namespace Vornhelm::Tarnwick::Game

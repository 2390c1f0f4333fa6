#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

/// In the money of a match, as all who name it write it.
inline std::string MoneyText(int amount) {
    return Format("$ {0}", amount);
}

}  // namespace Vornhelm::Tarnwick::Game

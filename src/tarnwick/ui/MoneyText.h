#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

/// Returns an amount of a match's money as text.
inline std::string MoneyText(int amount) {
    return Format("$ {0}", amount);
}

}  // namespace Vornhelm::Tarnwick::Game

#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

/// Returns an amount of a match's money as text. Everything that shows money uses this.
inline std::string MoneyText(int amount) {
    return Format("$ {0}", amount);
}

}  // namespace Vornhelm::Tarnwick::Game

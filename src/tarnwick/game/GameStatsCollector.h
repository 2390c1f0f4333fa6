#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

/// Does nothing yet, wherever a scene names it: PlayerStatsCollector counts what players do.
class GameStatsCollector : public Component {
    REFLECTED(GameStatsCollector, Component)
};

}  // namespace Vornhelm::Tarnwick::Game

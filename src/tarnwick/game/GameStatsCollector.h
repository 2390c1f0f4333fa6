#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

/// A placeholder for scenes. It does nothing yet: PlayerStatsCollector counts what players do.
class GameStatsCollector : public Component {
    REFLECTED(GameStatsCollector, Component)
};

}  // namespace Vornhelm::Tarnwick::Game

#include "tarnwick/game/GameStatsCollector.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameStatsCollector)

}  // namespace Vornhelm::Tarnwick::Game

#include "tarnwick/game/PlayerStatsCollector.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(PlayerStatsCollector)

}  // namespace Vornhelm::Tarnwick::Game

#include "tarnwick/game/ui/players/StatisticsButton.h"

namespace Vornhelm::Tarnwick::Game::UI::Statistics {

FIELDS(StatisticsButton)

}  // namespace Vornhelm::Tarnwick::Game::UI::Statistics

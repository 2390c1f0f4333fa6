#include "tarnwick/game/ui/radar/RadarButton.h"

namespace Vornhelm::Tarnwick::Game::Radar {

FIELDS(RadarButton)

}  // namespace Vornhelm::Tarnwick::Game::Radar

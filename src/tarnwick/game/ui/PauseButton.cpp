#include "tarnwick/game/ui/PauseButton.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(PauseButton)

}  // namespace Vornhelm::Tarnwick::Game

#include "tarnwick/game/ui/GameStateView.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameStateView, _text)

}  // namespace Vornhelm::Tarnwick::Game

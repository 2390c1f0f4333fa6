#include "tarnwick/game/ui/players/StatisticsButton.h"

#include "engine/input/Input.h"

namespace Vornhelm::Tarnwick::Game::UI::Statistics {

FIELDS(StatisticsButton)

void StatisticsButton::EachFrame() {
    if (Input::WasPressed(Key::Tab)) Call(_pressedHandler);
    if (Input::WasReleased(Key::Tab)) Call(_releasedHandler);
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Statistics

#pragma once

#include "tarnwick/game/ui/HeldButton.h"

namespace Vornhelm::Tarnwick::Game::UI::Statistics {

/// Shows the scoreboard for as long as the button or the Tab key is held.
class StatisticsButton : public HeldButton {
    REFLECTED(StatisticsButton, HeldButton)

  public:
    StatisticsButton() : HeldButton(Key::Tab) {}
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Statistics

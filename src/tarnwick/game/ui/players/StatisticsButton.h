#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Statistics {

/// Shows the scoreboard for as long as it is held, as the Tab key does.
class StatisticsButton : public View {
    REFLECTED(StatisticsButton, View)

  public:
    void SetPressedHandler(Action<> handler) { _pressedHandler = std::move(handler); }
    void SetReleasedHandler(Action<> handler) { _releasedHandler = std::move(handler); }

  private:
    Action<> _pressedHandler, _releasedHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Statistics

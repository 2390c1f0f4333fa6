#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// Opens the pause screen, as the Escape key does.
class PauseButton : public View {
    REFLECTED(PauseButton, View)

  public:
    const Action<>& ClickHandler() const { return _clickHandler; }
    void SetClickHandler(Action<> handler) { _clickHandler = std::move(handler); }

  private:
    Action<> _clickHandler;
};

}  // namespace Vornhelm::Tarnwick::Game

#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::Radar {

/// Enlarges the radar for as long as it is held.
class RadarButton : public View {
    REFLECTED(RadarButton, View)

  public:
    void SetPressedHandler(Action<> handler) { _pressedHandler = std::move(handler); }
    void SetReleasedHandler(Action<> handler) { _releasedHandler = std::move(handler); }

  private:
    Action<> _pressedHandler, _releasedHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::Radar

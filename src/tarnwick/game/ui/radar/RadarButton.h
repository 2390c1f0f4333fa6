#pragma once

#include "engine/canvas/PointerEvent.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::Radar {

/// Enlarges the radar for as long as it is held.
class RadarButton : public View, public PointerDownListener, public PointerUpListener {
    REFLECTED(RadarButton, View)

  public:
    void SetPressedHandler(Action<> handler) { _pressedHandler = std::move(handler); }
    void SetReleasedHandler(Action<> handler) { _releasedHandler = std::move(handler); }

    void OnPointerDown(const PointerEvent&) override { Call(_pressedHandler); }
    void OnPointerUp(const PointerEvent&) override { Call(_releasedHandler); }

  private:
    static void Call(const Action<>& handler) {
        if (handler) handler();
    }

    Action<> _pressedHandler, _releasedHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::Radar

#pragma once

#include "engine/canvas/PointerEvent.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Statistics {

/// Shows the scoreboard for as long as it is held, as the Tab key does.
class StatisticsButton : public View, public PointerDownListener, public PointerUpListener {
    REFLECTED(StatisticsButton, View)

  public:
    void SetPressedHandler(Action<> handler) { _pressedHandler = std::move(handler); }
    void SetReleasedHandler(Action<> handler) { _releasedHandler = std::move(handler); }

    void OnPointerDown(const PointerEvent& event) override { Call(_pressedHandler); }
    void OnPointerUp(const PointerEvent& event) override { Call(_releasedHandler); }

  protected:
    void EachFrame() override;

  private:
    static void Call(const Action<>& handler) {
        if (handler) handler();
    }

    Action<> _pressedHandler, _releasedHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Statistics

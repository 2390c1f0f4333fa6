#pragma once

#include "engine/canvas/PointerEvent.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// Opens the pause screen, as the Escape key does. Taps while another finger is on the screen are ignored,
/// because they happen by accident during a fight.
class PauseButton : public View, public PointerClickListener {
    REFLECTED(PauseButton, View)

  public:
    const Action<>& ClickHandler() const { return _clickHandler; }
    void SetClickHandler(Action<> handler) { _clickHandler = std::move(handler); }
    /// Call this when a screen above the button has closed: for a moment, a tap may still be meant for that
    /// screen's close button.
    void IgnoreTapsBriefly();

    void OnPointerClick(const PointerEvent& event) override;

  protected:
    void EachFrame() override;

  private:
    Action<> _clickHandler;
    double _ignoresTapsUntil = 0;
};

}  // namespace Vornhelm::Tarnwick::Game

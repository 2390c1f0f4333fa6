#pragma once

#include "engine/canvas/PointerEvent.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// Opens the pause screen, as the Escape key does. A tap while another finger lies on the screen is a slip in
/// the heat of a fight, and does nothing.
class PauseButton : public View, public PointerClickListener {
    REFLECTED(PauseButton, View)

  public:
    const Action<>& ClickHandler() const { return _clickHandler; }
    void SetClickHandler(Action<> handler) { _clickHandler = std::move(handler); }
    /// A screen that lay over it has closed: for a moment, a tap is still meant for that one's cross.
    void Rest();

    void OnPointerClick(const PointerEvent& event) override;

  protected:
    void EachFrame() override;

  private:
    Action<> _clickHandler;
    double _restsUntil = 0;
};

}  // namespace Vornhelm::Tarnwick::Game

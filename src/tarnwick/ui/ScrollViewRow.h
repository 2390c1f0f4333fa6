#pragma once

#include "engine/canvas/PointerEvent.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::UI {

/// Tells a list of taps on one of its rows, and clicks audibly.
class ScrollViewRow : public Component, public PointerClickListener {
    REFLECTED(ScrollViewRow, Component)

  public:
    const Action<const PointerEvent&>& Clicked() const { return _clicked; }
    void SetClicked(Action<const PointerEvent&> action) { _clicked = std::move(action); }

    void OnPointerClick(const PointerEvent& event) override;

  private:
    Action<const PointerEvent&> _clicked;
};

}  // namespace Vornhelm::Tarnwick::UI

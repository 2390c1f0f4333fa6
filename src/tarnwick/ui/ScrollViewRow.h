#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/Touchable.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::UI {

/// Notifies a list of taps on one of its rows, and plays a click. The row is tinted while it is pressed.
class ScrollViewRow : public Touchable, public PointerClickListener {
    REFLECTED(ScrollViewRow, Touchable)

  public:
    const Action<const PointerEvent&>& Clicked() const { return _clicked; }
    void SetClicked(Action<const PointerEvent&> action) { _clicked = std::move(action); }

    void OnPointerClick(const PointerEvent& event) override;

  private:
    Action<const PointerEvent&> _clicked;
};

}  // namespace Vornhelm::Tarnwick::UI

#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/Touchable.h"
#include "engine/runtime/Event.h"

namespace Engine {

class Button : public Touchable, public PointerClickListener {
    REFLECTED(Button, Touchable)

  public:
    /// Raised when the button is tapped while it can be used.
    Event<>& Clicked() { return _clicked; }

    void OnPointerClick(const PointerEvent& event) override;

  private:
    Event<> _clicked;
};

}  // namespace Engine

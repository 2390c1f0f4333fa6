#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/Touchable.h"
#include "engine/runtime/Event.h"

namespace Engine {

/// Something to tap on.
class Button : public Touchable, public PointerClickListener {
    REFLECTED(Button, Touchable)

  public:
    /// Raised by a tap while the button can be used.
    Event<>& Clicked() { return _clicked; }

    void OnPointerClick(const PointerEvent& event) override;

  private:
    Event<> _clicked;
};

}  // namespace Engine

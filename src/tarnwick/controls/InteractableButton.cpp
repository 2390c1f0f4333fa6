#include "tarnwick/controls/InteractableButton.h"

#include "engine/canvas/Graphic.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(InteractableButton)

void InteractableButton::OnTouchDown(const TouchInfo& touch) {
    SetPressed(true);
    _down.Raise();
}

void InteractableButton::OnTouchUp(const TouchInfo& touch) {
    SetPressed(false);
}

void InteractableButton::SetPressed(bool isPressed) {
    static const Color pressedTint(0.95f, 0.76f, 0.31f);
    _isPressed = isPressed;
    if (const auto graphic = GetComponent<Graphic>()) {
        graphic->FadeTo(isPressed ? pressedTint : Color::White, isPressed ? 0 : 0.15f, false);
    }
}

}  // namespace Vornhelm::Tarnwick::Controls

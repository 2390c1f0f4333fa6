#include "engine/canvas/Button.h"

namespace Engine {

FIELDS(Button)

void Button::OnPointerClick(const PointerEvent& event) {
    if (IsActiveAndEnabled() && CanBeUsed()) _clicked.Raise();
}

}  // namespace Engine

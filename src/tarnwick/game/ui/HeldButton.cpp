#include "tarnwick/game/ui/HeldButton.h"

#include "engine/input/Input.h"

namespace Vornhelm::Tarnwick::Game::UI {

FIELDS(HeldButton)

void HeldButton::SetHeld(bool isHeld) {
    if (isHeld == std::exchange(_isHeld, isHeld)) return;
    const Action<>& handler = isHeld ? _pressedHandler : _releasedHandler;
    if (handler) handler();
    OnHeldChanged(isHeld);
}

void HeldButton::OnPointerDown(const PointerEvent& event) {
    _fingers.Add(event.pointerId);
    SetHeld(true);
}
void HeldButton::OnPointerUp(const PointerEvent& event) {
    _fingers.Remove(event.pointerId);
    SetHeld(!_fingers.IsEmpty());
}
void HeldButton::WhenDisabled() {
    _fingers.Clear();
    SetHeld(false);
}

void HeldButton::EachFrame() {
    SetHeld(!_fingers.IsEmpty() || Input::IsHeld(_key));
}

}  // namespace Vornhelm::Tarnwick::Game::UI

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

void HeldButton::EachFrame() {
    SetHeld(_isTouched || Input::IsHeld(_key));
}

}  // namespace Vornhelm::Tarnwick::Game::UI

#include "tarnwick/game/ui/buy/WeaponBuyButton.h"

#include "engine/input/Input.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

FIELDS(WeaponBuyButton)

void WeaponBuyButton::OnPointerClick(const PointerEvent& event) {
    if (_clickHandler) _clickHandler();
}

void WeaponBuyButton::EachFrame() {
    if (_clickHandler && Input::WasPressed(Key::B) && !Input::HasTextFocus()) _clickHandler();
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary

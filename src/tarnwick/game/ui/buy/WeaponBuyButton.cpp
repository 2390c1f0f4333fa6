#include "tarnwick/game/ui/buy/WeaponBuyButton.h"

#include "engine/input/Input.h"
#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

FIELDS(WeaponBuyButton)

void WeaponBuyButton::OnPointerClick(const PointerEvent& event) {
    if (_clickHandler) _clickHandler();
}

void WeaponBuyButton::EachFrame() {
    if (Input::WasPressed(Key::B) && UiUtils::IsReachable(*this)) OnPointerClick({});
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary

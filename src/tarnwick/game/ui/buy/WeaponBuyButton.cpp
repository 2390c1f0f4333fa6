#include "tarnwick/game/ui/buy/WeaponBuyButton.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

FIELDS(WeaponBuyButton)

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary

#include "tarnwick/game/ui/buy/WeaponBuyView.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

FIELDS(WeaponBuyView)

void WeaponBuyView::Bind(const Ref<GameController>& controller) {}
void WeaponBuyView::SetMoneyMode(bool costsMoney) {}
void WeaponBuyView::SetTimeLeftTitle(const std::string& title) {}
void WeaponBuyView::Show() {}
void WeaponBuyView::Reset() {}
void WeaponBuyView::SetTimeLeft(float seconds) {}

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary

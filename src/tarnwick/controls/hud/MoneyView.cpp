#include "tarnwick/controls/hud/MoneyView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(MoneyView)

void MoneyView::SetPlayer(const Ref<Player::PlayerController>& player) {}
void MoneyView::Refresh(const Ref<Player::PlayerController>& player) {}

}  // namespace Vornhelm::Tarnwick::Controls

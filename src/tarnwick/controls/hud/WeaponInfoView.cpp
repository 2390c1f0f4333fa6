#include "tarnwick/controls/hud/WeaponInfoView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(WeaponInfoView)

void WeaponInfoView::SetPlayer(const Ref<Player::PlayerController>& player) {}
void WeaponInfoView::Refresh(const Ref<Player::PlayerController>& player) {}

}  // namespace Vornhelm::Tarnwick::Controls

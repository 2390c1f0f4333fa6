#include "tarnwick/controls/hud/PlayerStatsView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(PlayerStatsView)

void PlayerStatsView::SetPlayer(const Ref<Player::PlayerController>& player) {}
void PlayerStatsView::Refresh(const Ref<Player::PlayerController>& player) {}

}  // namespace Vornhelm::Tarnwick::Controls

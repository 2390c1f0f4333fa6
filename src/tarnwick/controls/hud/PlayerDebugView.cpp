#include "tarnwick/controls/hud/PlayerDebugView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(PlayerDebugView)

void PlayerDebugView::SetPlayer(const Ref<Player::PlayerController>& player) {}
void PlayerDebugView::Refresh(const Ref<Player::PlayerController>& player) {}
void PlayerDebugView::ClearDecals() {}

}  // namespace Vornhelm::Tarnwick::Controls

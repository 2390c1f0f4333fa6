#include "tarnwick/controls/hud/ProgressView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(ProgressView)

void ProgressView::SetPlayer(const Ref<Player::PlayerController>& player) {}
void ProgressView::Refresh(const Ref<Player::PlayerController>& player) {}

}  // namespace Vornhelm::Tarnwick::Controls

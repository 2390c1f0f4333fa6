#include "tarnwick/controls/hud/UntouchableView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(UntouchableView)

void UntouchableView::SetPlayer(const Ref<Player::PlayerController>& player) {}
void UntouchableView::Refresh(const Ref<Player::PlayerController>& player) {}

}  // namespace Vornhelm::Tarnwick::Controls

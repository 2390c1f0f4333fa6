#include "tarnwick/controls/hud/HitIndicatorView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(HitIndicatorView)

void HitIndicatorView::SetPlayer(const Ref<Player::PlayerController>& player) {}
void HitIndicatorView::Refresh(const Ref<Player::PlayerController>& player) {}

}  // namespace Vornhelm::Tarnwick::Controls

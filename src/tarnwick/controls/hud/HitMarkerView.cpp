#include "tarnwick/controls/hud/HitMarkerView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(HitMarkerView)

void HitMarkerView::SetPlayer(const Ref<Player::PlayerController>& player) {}
void HitMarkerView::Refresh(const Ref<Player::PlayerController>& player) {}

}  // namespace Vornhelm::Tarnwick::Controls

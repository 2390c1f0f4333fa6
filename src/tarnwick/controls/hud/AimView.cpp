#include "tarnwick/controls/hud/AimView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(AimView)

void AimView::SetPlayer(const Ref<Player::PlayerController>& player) {}
void AimView::Refresh(const Ref<Player::PlayerController>& player) {}
void AimView::SetSightStyle(Settings::AimSightType style) {}
void AimView::SetSightColor(const std::string& color) {}

}  // namespace Vornhelm::Tarnwick::Controls

#include "tarnwick/controls/hud/HUDView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(HUDView)

void HUDView::Initialize(const Ref<TouchController>& touchController) {}
void HUDView::AddComponent(const Ref<IHudComponent>& component) {}
void HUDView::ApplyControlsSettings(const Settings::ControlsSettings& settings) {}
void HUDView::SetPlayer(const Ref<Player::PlayerController>& player) {}
void HUDView::ShowItemSelect() {}
void HUDView::HighlightItem(int item) {}
void HUDView::HideItemSelect() {}

}  // namespace Vornhelm::Tarnwick::Controls

#include "tarnwick/controls/hud/HUDView.h"

#include "tarnwick/controls/ItemSelectArea.h"
#include "tarnwick/controls/TouchController.h"
#include "tarnwick/controls/hud/AimView.h"
#include "tarnwick/controls/hud/ItemSelectView.h"
#include "tarnwick/controls/hud/WeaponInfoView.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/settings/ControlsSettingsStore.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponryController.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(HUDView, _aimView, _weaponInfoView, _itemSelectView)

void HUDView::Initialize(const Ref<TouchController>& touchController) {
    _components = GetObject()->FindAllInDescendants<IHudComponent>(true);
    const auto& wheel = touchController->WeaponSelectArea();
    wheel->AddStartedHandler({this, &HUDView::ShowItemSelect});
    wheel->AddSelectionChangedHandler({this, &HUDView::HighlightItem});
    wheel->AddSelectionConfirmedHandler({this, [this](int) { HideItemSelect(); }});
}

void HUDView::ApplyControlsSettings(const Settings::ControlsSettings& settings) {
    _aimView->SetSightStyle(settings.SightType);
    _aimView->SetSightColor(settings.SightColor);
    if (!settings.Layout) return;
    using Settings::ControlsSettingsStore;
    ControlsSettingsStore::ApplyPlacement(&RectangleOf(*_weaponInfoView), &settings.Layout->WeaponInfoView);
    RectTransform& ammo = RectangleOf(*_weaponInfoView->AmmoView());
    const float height = ammo.Height();
    ControlsSettingsStore::ApplyPlacement(&ammo, &settings.Layout->AmmoView);
    ammo.SetHeight(height);
}

void HUDView::SetPlayer(const Ref<Player::PlayerController>& player) {
    _player = player;
    for (const auto& component : _components) component->SetPlayer(player);
    GetObject()->SetActive(bool(player));
}

void HUDView::EachFrame() {
    if (!_player) return;
    for (const auto& component : _components) component->Refresh(_player);
}

void HUDView::ShowItemSelect() {
    if (!_player) return;
    std::vector<Ref<Inventory::WeaponController>> weapons(4);
    for (const auto& weapon : _player->WeaponryController()->GetWeapons()) {
        if (weapon->Slot() >= 1 && weapon->Slot() <= weapons.size()) weapons[weapon->Slot() - 1u] = weapon;
    }
    _itemSelectView->Show();
    _itemSelectView->SetWeapons(weapons);
}
void HUDView::HighlightItem(int item) {
    _itemSelectView->Highlight(item);
}
void HUDView::HideItemSelect() {
    _itemSelectView->Hide();
}

}  // namespace Vornhelm::Tarnwick::Controls

#include "tarnwick/game/ui/buy/WeaponBuyView.h"

#include "engine/input/Input.h"
#include "engine/scene/Clock.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/ui/TimeFormat.h"
#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

using Inventory::GunCategory;

FIELDS(WeaponBuyView, _timeLeftTitle, _timeLeftText, _timeLeftColor, _timeLeftRedColor, _categoriesView,
       _itemsView, _detailsView, _weaponView, _closeButton)

// --- Set-up ---

void WeaponBuyView::Bind(const Ref<GameController>& controller) {
    if (!controller) throw ArgumentNullError("buying weapons requires a match");
    _controller = controller;
    const std::vector<WeaponRef> weapons = controller->GetAllWeaponParameters();
    _weaponsByCategory.clear();
    for (const WeaponRef& weapon : weapons) {
        const auto category = GetBuyCategory(weapon);
        if (!category) continue;
        std::vector<WeaponRef>& offered = _weaponsByCategory[*category];  // the cheapest first
        const auto costOf = [](const WeaponRef& other) { return other->Cost(); };
        offered.insert(std::ranges::upper_bound(offered, weapon->Cost(), {}, costOf), weapon);
    }
    std::vector<BuyCategory> categories;
    for (const auto& [category, offered] : _weaponsByCategory) categories.push_back(category);
    _itemsView->Bind(controller);
    _itemsView->WeaponChosen = {this, &WeaponBuyView::OnWeaponChosen};
    _itemsView->WeaponTouched = {this, &WeaponBuyView::OnWeaponTouched};
    _categoriesView->CategorySelected = {this, &WeaponBuyView::ShowCategory};
    _categoriesView->SetCategories(categories);
    _detailsView->SetWeapons(weapons);
}

std::optional<BuyCategory> WeaponBuyView::GetBuyCategory(const WeaponRef& weapon) {
    if (weapon.As<Inventory::GrenadeParameters>()) return BuyCategory::Grenades;
    const auto gun = weapon.As<Inventory::Gun::GunParameters>();
    if (!gun) return std::nullopt;
    switch (gun->Category()) {
        case GunCategory::Pistol:
            return BuyCategory::Pistols;
        case GunCategory::Heavy:
        case GunCategory::Shotgun:
            return BuyCategory::Heavy;
        case GunCategory::Smg:
            return BuyCategory::Smg;
        case GunCategory::Rifels:
            return BuyCategory::Rifels;
        case GunCategory::None:
            break;
    }
    Log::Of<WeaponBuyView>().Error(Format("{0} is a gun of category {1}", gun->Id(), gun->Category()));
    return std::nullopt;
}

void WeaponBuyView::SetMoneyMode(bool costsMoney) {
    _weaponView->SetMoneyVisible(costsMoney);
    _itemsView->ShowPrices = costsMoney;
    _detailsView->SetCostVisible(costsMoney);
}

// --- While the screen is open ---

void WeaponBuyView::Show() {
    View::Show();
    _frameWhenShown = Clock::FrameCount();
    _isKeyPressed = false;
    Reset();
}

void WeaponBuyView::Reset() {
    _categoriesView->SelectFirst();
    _detailsView->Clear();
    RefreshPlayerWeapons();
}

void WeaponBuyView::SetTimeLeft(float seconds) {
    _timeLeftText->SetColor(seconds < 10 ? _timeLeftRedColor : _timeLeftColor);
    _timeLeftText->SetText(TimeFormat::MinutesSeconds(seconds));
}

void WeaponBuyView::ShowCategory(BuyCategory category) {
    _itemsView->SetWeapons(_weaponsByCategory.at(category));
}

void WeaponBuyView::OnWeaponChosen(const WeaponRef& weapon) {
    _controller->BuyWeapon(*weapon);
    _detailsView->Show(weapon, 0);
    RefreshPlayerWeapons();
    _itemsView->RefreshRows();
}

void WeaponBuyView::OnWeaponTouched(const WeaponRef& weapon) {
    const int money = PlayerProps::GetMoney(GameController::GetLocalRoomPlayer());
    const bool lacksMoney = !_itemsView->IsCarried(*weapon) && !_controller->CanBuyWeapon(*weapon);
    _detailsView->Show(weapon, lacksMoney ? weapon->Cost() - money : 0);
}

void WeaponBuyView::RefreshPlayerWeapons() {
    _weaponView->SetWeapons(_controller->LocalPlayerWeaponParameters());
    _weaponView->SetMoney(PlayerProps::GetMoney(GameController::GetLocalRoomPlayer()));
}

void WeaponBuyView::Close() {
    if (const Action<>& close = _closeButton->Action()) close();
}

void WeaponBuyView::EachFrame() {
    // Ignore the key press that has opened the screen, and close it only on release: otherwise the same press
    // would open it again.
    if (Input::WasPressed(Key::B)) _isKeyPressed = Clock::FrameCount() != _frameWhenShown;
    if (!Input::WasReleased(Key::B) || !std::exchange(_isKeyPressed, false)) return;
    if (UiUtils::IsReachable(*_closeButton)) Close();
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary

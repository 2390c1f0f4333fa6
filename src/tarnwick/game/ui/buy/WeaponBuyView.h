#pragma once

#include "tarnwick/game/ui/buy/PlayerWeaponsView.h"
#include "tarnwick/game/ui/buy/WeaponCategoriesView.h"
#include "tarnwick/game/ui/buy/WeaponDetailsView.h"
#include "tarnwick/game/ui/buy/WeaponItemsView.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

/// The screen on which players get weapons: the left thumb selects a category, and the right one a weapon,
/// which the player gets at once. `GameController` decides what is on offer and what the player can buy. The
/// B key closes the screen.
class WeaponBuyView : public View {
    REFLECTED(WeaponBuyView, View)

  public:
    // --- Set-up ---

    /// Call this once. Throws ArgumentNullError if there is no controller.
    void Bind(const Ref<GameController>& controller);
    /// Sets whether weapons cost money. If so, prices and the player's money are shown.
    void SetMoneyMode(bool costsMoney);
    void SetTimeLeftTitle(const std::string& title) { _timeLeftTitle->SetText(title); }
    void SetCloseHandler(Action<> handler) { _closeButton->SetAction(std::move(handler)); }

    // --- While the screen is open ---

    /// Always starts with the first category.
    void Show() override;
    /// Returns to the first category. Called when the player's money has been reset.
    void Reset();
    /// The time is red below 10 seconds.
    void SetTimeLeft(float seconds);

  protected:
    void EachFrame() override;

  private:
    using WeaponRef = AssetRef<Inventory::WeaponParameters>;

    /// Returns nullopt for weapons that are not on offer.
    static std::optional<BuyCategory> GetBuyCategory(const WeaponRef& weapon);
    void ShowCategory(BuyCategory category);
    void OnWeaponChosen(const WeaponRef& weapon);
    void OnWeaponTouched(const WeaponRef& weapon);
    void RefreshPlayerWeapons();
    void Close();

    Ref<Label> _timeLeftTitle, _timeLeftText;
    Color _timeLeftColor, _timeLeftRedColor;
    Ref<WeaponCategoriesView> _categoriesView;
    Ref<WeaponItemsView> _itemsView;
    Ref<WeaponDetailsView> _detailsView;
    Ref<PlayerWeaponsView> _weaponView;
    Ref<CloseButton> _closeButton;

    Ref<GameController> _controller;
    std::map<BuyCategory, std::vector<WeaponRef>> _weaponsByCategory;
    int _frameWhenShown = -1;
    bool _isKeyPressed = false;  // the B key, since the screen was opened
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary

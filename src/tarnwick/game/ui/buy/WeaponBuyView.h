#pragma once

#include "tarnwick/game/ui/buy/PlayerWeaponsView.h"
#include "tarnwick/game/ui/buy/WeaponCategoriesView.h"
#include "tarnwick/game/ui/buy/WeaponDetailsView.h"
#include "tarnwick/game/ui/buy/WeaponItemsView.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

/// Where the player gets weapons: the left thumb chooses a category, the right one a weapon, and it is his.
/// The controller says what there is, what he may have, and gives it to him. The key B closes it again.
class WeaponBuyView : public View {
    REFLECTED(WeaponBuyView, View)

  public:
    // --- Set-up ---

    /// Once. ArgumentNullError without a controller.
    void Bind(const Ref<GameController>& controller);
    /// Weapons cost something: prices and the player's money are shown.
    void SetMoneyMode(bool costsMoney);
    void SetTimeLeftTitle(const std::string& title) { _timeLeftTitle->SetText(title); }
    void SetCloseHandler(Action<> handler) { _closeButton->SetAction(std::move(handler)); }

    // --- While it is open ---

    /// Each time on the first category.
    void Show() override;
    /// The same without opening it: after the money was set anew.
    void Reset();
    /// Red below 10 seconds.
    void SetTimeLeft(float seconds);

  protected:
    void EachFrame() override;

  private:
    using WeaponRef = AssetRef<Inventory::WeaponParameters>;

    /// None for what is not on offer.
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
    int _frameOfShowing = -1;
    bool _isKeyPressed = false;  // B, since it is open
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary

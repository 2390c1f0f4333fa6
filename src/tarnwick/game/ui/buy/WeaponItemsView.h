#pragma once

#include <optional>

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/ViewPool.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Game {
class GameController;
}

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

/// A weapon on offer.
class WeaponItemView : public View {
    REFLECTED(WeaponItemView, View)

  public:
    void SetWeapon(const Inventory::WeaponParameters& weapon);
    void SetCostVisible(bool visible);
    /// The player carries it.
    void SetSelected(bool selected);
    /// He can have it now.
    void SetSelectable(bool selectable);
    Button& GetButton() const { return *_button; }

  private:
    Ref<Button> _button;
    Ref<Panel> _frame;
    Ref<Image> _weaponIcon;
    Ref<Label> _nameText, _weaponCostText;
    Color _selectableColor, _notSelectableColor, _tooExpensiveColor;
    Color _selectedLineColor, _notSelectedLineColor;
};

/// The weapons of a category, in two columns. A tap buys what the player can have and does not carry yet, and
/// shows what the others are like.
class WeaponItemsView : public View {
    REFLECTED(WeaponItemsView, View)

  public:
    using WeaponRef = AssetRef<Inventory::WeaponParameters>;

    static constexpr int MostWeapons = 10;  // for more there is no room

    Action<const WeaponRef&> WeaponChosen;
    Action<const WeaponRef&> WeaponTouched;  // one that he cannot buy
    bool ShowPrices = false;

    /// ArgumentNullError without a controller.
    void Bind(const Ref<GameController>& controller);
    /// InvalidOperationError before Bind, IndexOutOfRangeError when there are too many.
    void SetWeapons(std::vector<WeaponRef> weapons);
    /// What he carries and can afford has changed.
    void RefreshRows();
    bool IsCarried(const Inventory::WeaponParameters& weapon) const;

  protected:
    void WhenCreated() override;

  private:
    void OnClicked(size_t index);
    /// More than eight become lower.
    void Arrange();

    Ref<WeaponItemView> _prefab;
    std::optional<ViewPool<WeaponItemView>> _rows;
    Ref<GameController> _controller;
    std::vector<WeaponRef> _weapons;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary

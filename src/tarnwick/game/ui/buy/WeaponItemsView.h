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
    /// Marks a weapon that the player carries.
    void SetSelected(bool selected);
    /// Sets whether the player can have the weapon now.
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

/// The weapons of a category, in two columns. A tap buys a weapon that the player can have and does not carry
/// yet. For other weapons, it shows the details.
class WeaponItemsView : public View {
    REFLECTED(WeaponItemsView, View)

  public:
    using WeaponRef = AssetRef<Inventory::WeaponParameters>;

    static constexpr int MaxWeapons = 10;  // there is no room for more

    Action<const WeaponRef&> WeaponChosen;
    Action<const WeaponRef&> WeaponTouched;  // one that the player carries or cannot afford
    bool ShowPrices = false;

    /// Throws ArgumentNullError if there is no controller.
    void Bind(const Ref<GameController>& controller);
    /// Throws InvalidOperationError before Bind, and IndexOutOfRangeError if there are too many.
    void SetWeapons(std::vector<WeaponRef> weapons);
    /// Call this when the player's weapons or money have changed.
    void RefreshRows();
    bool IsCarried(const Inventory::WeaponParameters& weapon) const;

  protected:
    void WhenCreated() override;

  private:
    void OnClicked(size_t index);
    /// Reduces the height of the items if there are more than eight.
    void Arrange();

    Ref<WeaponItemView> _prefab;
    std::optional<ViewPool<WeaponItemView>> _rows;
    Ref<GameController> _controller;
    std::vector<WeaponRef> _weapons;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary

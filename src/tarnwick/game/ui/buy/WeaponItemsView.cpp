#include "tarnwick/game/ui/buy/WeaponItemsView.h"

#include "engine/canvas/LayoutGroup.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/ui/MoneyText.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

FIELDS(WeaponItemView, _button, _frame, _weaponIcon, _nameText, _weaponCostText, _selectableColor,
       _notSelectableColor, _tooExpensiveColor, _selectedLineColor, _notSelectedLineColor)
FIELDS(WeaponItemsView, _prefab)

void WeaponItemView::SetWeapon(const Inventory::WeaponParameters& weapon) {
    GetObject()->SetName(weapon.Name());
    _nameText->SetText(weapon.DisplayName());
    _weaponIcon->SetSprite(weapon.Sprites().Icon());
    _weaponCostText->SetText(MoneyText(weapon.Cost()));
}

void WeaponItemView::SetCostVisible(bool visible) {
    _weaponCostText->GetObject()->SetActive(visible);
}

void WeaponItemView::SetSelected(bool selected) {
    _frame->SetLineColor(selected ? _selectedLineColor : _notSelectedLineColor);
}

void WeaponItemView::SetSelectable(bool selectable) {
    const Color& color = selectable ? _selectableColor : _notSelectableColor;
    _nameText->SetColor(color);
    _weaponIcon->SetColor(color);
    _weaponCostText->SetColor(selectable ? _selectableColor : _tooExpensiveColor);
}

void WeaponItemsView::WhenCreated() {
    _rows.emplace(_prefab, MaxWeapons);
    for (size_t i = 0; const Ref<WeaponItemView>& row : _rows->Take(_rows->Capacity())) {
        row->GetButton().Clicked().Add(Engine::Action<>(this, [this, index = i++] { OnClicked(index); }));
    }
    _rows->Clear();
}

void WeaponItemsView::Bind(const Ref<GameController>& controller) {
    if (!controller) throw ArgumentNullError("buying weapons requires a match");
    _controller = controller;
}

void WeaponItemsView::SetWeapons(std::vector<WeaponRef> weapons) {
    if (!_controller) throw InvalidOperationError("the list of weapons has no controller yet");
    _weapons = std::move(weapons);
    for (size_t i = 0; const Ref<WeaponItemView>& row : _rows->Take(int(_weapons.size()))) {
        row->SetWeapon(*_weapons[i++]);
    }
    Arrange();
    RefreshRows();
}

void WeaponItemsView::Arrange() {
    const Ref<GridLayoutGroup> grid = GetComponent<GridLayoutGroup>();
    const int lines = std::max(4, (int(_weapons.size()) + 1) / 2);
    const float gap = grid->Spacing().y;
    grid->SetCellSize({grid->CellSize().x, (RectangleOf(*this).Height() + gap) / float(lines) - gap});
}

void WeaponItemsView::RefreshRows() {
    for (size_t i = 0; const Ref<WeaponItemView>& row : _rows->Active()) {
        const Inventory::WeaponParameters& weapon = *_weapons[i++];
        const bool isCarried = IsCarried(weapon);
        row->SetCostVisible(ShowPrices);
        row->SetSelected(isCarried);
        row->SetSelectable(isCarried || _controller->CanBuyWeapon(weapon));
    }
}

void WeaponItemsView::OnClicked(size_t index) {
    const WeaponRef weapon = _weapons[index];
    // The player may have lost money since the rows were drawn.
    const bool canBuy = !IsCarried(*weapon) && _controller->CanBuyWeapon(*weapon);
    const auto& handler = canBuy ? WeaponChosen : WeaponTouched;
    if (handler) handler(weapon);
}

bool WeaponItemsView::IsCarried(const Inventory::WeaponParameters& weapon) const {
    return std::ranges::any_of(_controller->LocalPlayerWeaponParameters(),
                               [&](const WeaponRef& carried) { return carried->Id() == weapon.Id(); });
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary

#include "tarnwick/controls/hud/ItemSelectView.h"

#include "tarnwick/controls/hud/ItemSelectViewItem.h"
#include "tarnwick/weapons/WeaponController.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(ItemSelectView, _selectableItems, _reloadImg, _reloadImgColorSelected, _reloadImgColorUnselected)

void ItemSelectView::Show() {
    View::Show();
    _reloadImg->SetColor(_reloadImgColorUnselected);
    for (const auto& item : _selectableItems) {
        item->SetHighlighted(false);
        item->StartFadeIn();
    }
}

void ItemSelectView::SetWeapons(const std::vector<Ref<Inventory::WeaponController>>& weapons) {
    for (size_t i = 0; i < _selectableItems.size(); i++) {
        _selectableItems[i]->SetWeapon(i < weapons.size() ? weapons[i] : nullptr);
    }
}

void ItemSelectView::Highlight(int item) {
    _reloadImg->SetColor(item == 0 ? _reloadImgColorSelected : _reloadImgColorUnselected);
    for (size_t i = 0; i < _selectableItems.size(); i++)
        _selectableItems[i]->SetHighlighted(int(i) + 1 == item);
}

}  // namespace Vornhelm::Tarnwick::Controls

#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponController;
}

namespace Vornhelm::Tarnwick::Controls {

class ItemSelectViewItem;

/// The wheel on which the player selects a weapon by swiping. Items 1 to 4 are the slots; 0 is the middle,
/// which reloads.
class ItemSelectView : public View {
    REFLECTED(ItemSelectView, View)

  public:
    /// Fades in with nothing highlighted.
    void Show() override;
    /// Takes the weapons by slot, starting with slot 1; null for empty slots.
    void SetWeapons(const std::vector<Ref<Inventory::WeaponController>>& weapons);
    void Highlight(int item);

  private:
    std::vector<Ref<ItemSelectViewItem>> _selectableItems;  // slot 1 first
    Ref<Image> _reloadImg;
    Color _reloadImgColorSelected, _reloadImgColorUnselected;
};

}  // namespace Vornhelm::Tarnwick::Controls

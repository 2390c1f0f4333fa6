#include "tarnwick/controls/hud/ItemSelectView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(ItemSelectView)

void ItemSelectView::Show() {}
void ItemSelectView::SetWeapons(const std::vector<Ref<Inventory::WeaponController>>& weapons) {}
void ItemSelectView::Highlight(int item) {}

}  // namespace Vornhelm::Tarnwick::Controls

#include "tarnwick/main/inventory/craft/CraftItemView.h"

namespace Vornhelm::Tarnwick::Main::Inventory::Craft {

FIELDS(CraftItemView, _selectedIndicator)

void CraftItemView::Bind(const CraftItem& row) {
    SetDefinition(*row.Item->Definition());
    _selectedIndicator->SetActive(row.Selected);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory::Craft

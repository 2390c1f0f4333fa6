#include "tarnwick/main/inventory/craft/CraftItemView.h"

namespace Vornhelm::Tarnwick::Main::Inventory::Craft {

FIELDS(CraftItemView, _selectedIndicator, _equippedMarker)

void CraftItemView::Bind(const CraftItem& row) {
    SetDefinition(*row.Item->Definition());
    _selectedIndicator->SetActive(row.Selected);
    _equippedMarker->SetActive(InventoryExtension::IsEquipped(*row.Item));
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory::Craft

#pragma once

#include "tarnwick/main/inventory/InventoryItemView.h"

namespace Vornhelm::Tarnwick::Main::Inventory::Craft {

/// A skin that may go into the crafting.
struct CraftItem {
    const InventoryManager::ItemRef Item;
    bool Selected = false;
};

class CraftItemView : public InventoryItemView {
    REFLECTED(CraftItemView, InventoryItemView)

  public:
    void Bind(const CraftItem& row);

  private:
    Ref<SceneObject> _selectedIndicator;
    Ref<SceneObject> _equippedMarker;  // he would lose what he wears unnoticed
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory::Craft

#pragma once

#include "tarnwick/main/inventory/InventoryItemView.h"

namespace Vornhelm::Tarnwick::Main::Inventory::Craft {

/// A skin that can be selected for crafting.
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
    Ref<SceneObject> _equippedMarker;  // so that players don't lose equipped skins unnoticed
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory::Craft

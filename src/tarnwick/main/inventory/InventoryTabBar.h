#pragma once

#include "tarnwick/main/inventory/InventoryTabController.h"
#include "tarnwick/main/inventory/ShopTabController.h"
#include "tarnwick/ui/TabBar.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Switches between the player's items and the shop.
class InventoryTabBar : public TabBar {
    REFLECTED(InventoryTabBar, TabBar)

  public:
    void AddInventoryTab(const Ref<InventoryTabController>& tab) { AddTab(_inventoryButton, tab); }
    void AddShopTab(const Ref<ShopTabController>& tab) { AddTab(_shopButton, tab); }

  private:
    Ref<TabButton> _inventoryButton, _shopButton;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

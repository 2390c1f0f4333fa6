#pragma once

#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The tab of the player's items, and of the shop.
class InventoryController : public TabController<InventoryController> {
    REFLECTED(InventoryController, TabController<InventoryController>)

  public:
    void OpenShopTab() {}

  protected:
    void OnOpen() override {}
    void OnClose() override {}
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

#pragma once

#include "tarnwick/main/inventory/InventoryTabBar.h"
#include "tarnwick/main/inventory/case/BuyCaseController.h"
#include "tarnwick/main/inventory/case/OpenCaseController.h"
#include "tarnwick/main/inventory/craft/CraftController.h"
#include "tarnwick/main/inventory/currency/CoinCurrencyController.h"
#include "tarnwick/main/inventory/currency/CurrencyController.h"
#include "tarnwick/main/inventory/inspect/InspectController.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The menu's tab with the player's items and the shop. It owns the screens that open over it.
class InventoryController : public TabController<InventoryController> {
    REFLECTED(InventoryController, TabController<InventoryController>)

  public:
    void OpenInventoryTab() { _tabBar->SelectTab(_inventoryTabController); }
    void OpenShopTab() { _tabBar->SelectTab(_shopTabController); }

    void Init() override;
    /// Returns how many items the player has not looked at yet.
    int BadgeCount() const override { return InventoryManager::Instance()->GetNewItemCount(); }

  protected:
    /// Always starts with the player's items.
    void OnOpen() override;
    void OnClose() override;
    void CloseOnDestroy() override {}

  private:
    Routine LoadInspectScreen();
    /// Hides the menu while the inspect screen is open.
    void OnInspectOpenedChanged(bool isOpened);

    Ref<InventoryTabBar> _tabBar;
    Ref<InventoryTabController> _inventoryTabController;
    Ref<ShopTabController> _shopTabController;
    Ref<CurrencyController> _currencyController;
    Ref<OpenCaseController> _openCaseController;
    Ref<BuyCaseController> _buyCaseController;
    Ref<Craft::CraftController> _craftController;
    Ref<CoinCurrencyController> _coinCurrencyController;

    Ref<InspectController> _inspectController;  // empty until its scene has been loaded
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

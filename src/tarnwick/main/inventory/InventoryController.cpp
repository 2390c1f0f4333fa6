#include "tarnwick/main/inventory/InventoryController.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(InventoryController, _tabBar, _inventoryTabController, _shopTabController, _currencyController,
       _openCaseController, _buyCaseController, _craftController, _coinCurrencyController)

void InventoryController::Init() {
    TabController::Init();
    _currencyController->Init();
    _openCaseController->Init();
    _buyCaseController->Init();
    _craftController->Init();
    _coinCurrencyController->Init();
    _tabBar->AddInventoryTab(_inventoryTabController);
    _tabBar->AddShopTab(_shopTabController);
}

void InventoryController::OnOpen() {
    OpenInventoryTab();
    _currencyController->Open();
    InventoryManager& manager = *InventoryManager::Instance();
    manager.NewItemsChanged().Add(this, &InventoryController::RaiseBadgeCountChanged);
    manager.ItemsChanged().Add(this, &InventoryController::RaiseBadgeCountChanged);
}

void InventoryController::OnClose() {
    // A notification may lead away from the screens that lie over this one.
    if (_openCaseController->IsOpened()) _openCaseController->Close();
    if (_buyCaseController->IsOpened()) _buyCaseController->Close();
    if (_craftController->IsOpened()) _craftController->Close();
    if (_coinCurrencyController->IsOpened()) _coinCurrencyController->Close();
    _tabBar->CloseCurrentTab();
    _currencyController->Close();
    InventoryManager& manager = *InventoryManager::Instance();
    manager.NewItemsChanged().Remove(this, &InventoryController::RaiseBadgeCountChanged);
    manager.ItemsChanged().Remove(this, &InventoryController::RaiseBadgeCountChanged);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

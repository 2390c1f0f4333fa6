#include "tarnwick/main/inventory/InventoryController.h"

#include "engine/scene/Scene.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/UiUtils.h"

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
    AsyncDialogs::RunCoroutine(LoadInspectScreen());
}

Routine InventoryController::LoadInspectScreen() {
    const Ref<InventoryController> self(this);
    co_yield Scene::LoadInBackground(SectionNames::Inspect);
    if (!self) co_return;  // the menu is gone by now
    _inspectController =
        ComponentExtensions::GetRequiredComponentInScene<InspectController>(SectionNames::Inspect);
    _inspectController->Init();
    _inspectController->AddOpenedChangedHandler({this, &InventoryController::OnInspectOpenedChanged});
}

void InventoryController::OnInspectOpenedChanged(bool isOpened) {
    const Ref<Canvas> menu = UiUtils::FindCanvas(GetTransform());
    Scene::SetActive((isOpened ? _inspectController->GetObject() : menu->GetObject())->GetScene());
    menu->SetEnabled(!isOpened);
}

void InventoryController::OnOpen() {
    OpenInventoryTab();
    _currencyController->Open();
    InventoryManager& manager = *InventoryManager::Instance();
    manager.NewItemsChanged().Add(this, &InventoryController::RaiseBadgeCountChanged);
    manager.ItemsChanged().Add(this, &InventoryController::RaiseBadgeCountChanged);
}

void InventoryController::OnClose() {
    // A notification may lead the player away from the screens that cover this one.
    if (_inspectController && _inspectController->IsOpened()) _inspectController->Close();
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

#include "tarnwick/main/inventory/currency/CurrencyController.h"

#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/main/inventory/currency/CoinCurrencyController.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(CurrencyController, _coinsText, _goldText, _coinsButton)

void CurrencyController::Init() {
    TabController::Init();
    _coinsButton->Clicked().Add(Action<>(this, [] { CoinCurrencyController::Instance()->Open(); }));
}

void CurrencyController::RefreshBalances() {
    const InventoryManager& manager = *InventoryManager::Instance();
    _coinsText->SetText(Engine::ToText(manager.Coins()));
    _goldText->SetText(Engine::ToText(manager.Gold()));
}

void CurrencyController::OnOpen() {
    RefreshBalances();
    InventoryManager::Instance()->CurrencyChanged().Add(this, &CurrencyController::RefreshBalances);
}

void CurrencyController::OnClose() {
    InventoryManager::Instance()->CurrencyChanged().Remove(this, &CurrencyController::RefreshBalances);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

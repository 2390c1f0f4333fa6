#include "tarnwick/main/inventory/currency/CoinCurrencyController.h"

#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/Colorize.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(CoinCurrencyController, _closeButton, _exchangePack, _notEnoughFundsText, _coinColor)

void CoinCurrencyController::Init() {
    TabController::Init();
    _closeButton->SetAction({this, &CoinCurrencyController::Close});
    _exchangePack->Clicked().Add(this, &CoinCurrencyController::Exchange);
}

void CoinCurrencyController::ShowShortfall(int coins) {
    _shortfall = coins;
    Open();
}

void CoinCurrencyController::OnOpen() {
    _exchangePack->SetInteractable(CanExchange());
    _notEnoughFundsText->GetObject()->SetActive(_shortfall > 0);
    if (_shortfall <= 0) return;
    const std::string amount = Colorize(Engine::ToText(_shortfall), _coinColor.WithAlpha(1));
    _notEnoughFundsText->SetText(Format(*LocalizationTerms::Inventory::Text3(), amount));
}

bool CoinCurrencyController::CanExchange() {
    return InventoryManager::Instance()->Gold() >= ExchangeGoldCost;
}

void CoinCurrencyController::Exchange() {
    if (CanExchange()) Detach(ExchangeAsync());
}

Task<> CoinCurrencyController::ExchangeAsync() {
    const Ref<CoinCurrencyController> self(this);
    co_await AsyncDialogs::RunWithWaitDialog(InventoryManager::Instance()->ExchangeCurrencyAsync());
    if (self && self->IsOpened()) self->Close();
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

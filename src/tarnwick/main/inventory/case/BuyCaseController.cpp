#include "tarnwick/main/inventory/case/BuyCaseController.h"

#include "tarnwick/main/inventory/InventoryController.h"
#include "tarnwick/main/inventory/currency/CoinCurrencyController.h"
#include "tarnwick/ui/AsyncDialogs.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(BuyCaseController, _itemView, _countSlider, _button, _notEnoughFundsText, _currencyTypeImage,
       _costText, _currencyGoldSprite, _currencyCoinsSprite, _currencyGoldColor, _currencyCoinsColor,
       _closeButton, _caseButtonSprite, _boxButtonSprite)

void BuyCaseController::Init() {
    TabController::Init();
    _countSlider->SetValueChangedHandler(Action<const int&>(this, [this](const int&) { UpdateCost(); }));
    _button->Clicked().Add(this, &BuyCaseController::OnBuyClicked);
    _closeButton->SetAction({this, &BuyCaseController::Close});
}

void BuyCaseController::Show(const DefinitionRef& definition) {
    if (!definition) throw ArgumentNullError("there is no item to buy");
    _currency = InventoryManager::GetPriceCurrency(*definition);
    _definition = definition;
    Open();
}

void BuyCaseController::OnOpen() {
    _itemView->SetDefinition(*_definition);
    _button->GetComponent<Image>()->SetSprite(InventoryExtension::IsCase(*_definition) ? _caseButtonSprite
                                                                                       : _boxButtonSprite);
    const bool isCoins = _currency == CurrencyType::Coins;
    _currencyTypeImage->SetSprite(isCoins ? _currencyCoinsSprite : _currencyGoldSprite);
    _costText->SetColor(isCoins ? _currencyCoinsColor : _currencyGoldColor);
    _countSlider->SetValue(1);  // updates the cost
    InventoryManager::Instance()->CurrencyChanged().Add(this, &BuyCaseController::UpdateCost);
}

void BuyCaseController::OnClose() {
    InventoryManager::Instance()->CurrencyChanged().Remove(this, &BuyCaseController::UpdateCost);
    _definition = nullptr;
    _currency = CurrencyType::None;
}

void BuyCaseController::UpdateCost() {
    if (!_definition) return;  // a number was still being typed when the screen closed
    const int count = _countSlider->Value();
    const bool canAfford = InventoryManager::Instance()->CanAfford(*_definition, count);
    _notEnoughFundsText->SetActive(!canAfford);
    // Missing coins can be bought with gold, but there is no way to get more gold.
    _button->SetInteractable(canAfford || _currency == CurrencyType::Coins);
    _costText->SetText(Engine::ToText(InventoryManager::GetPrice(*_definition, _currency, count)));
}

void BuyCaseController::OnBuyClicked() {
    const int count = _countSlider->Value();
    const InventoryManager& manager = *InventoryManager::Instance();
    if (manager.CanAfford(*_definition, count)) return Detach(BuyAsync(count));
    if (_currency != CurrencyType::Coins) return;
    const std::int64_t cost = InventoryManager::GetPrice(*_definition, _currency, count);
    CoinCurrencyController::Instance()->ShowShortfall(int(cost - manager.GetBalance(_currency)));
}

Task<> BuyCaseController::BuyAsync(int count) {
    const Ref<BuyCaseController> self(this);
    co_await AsyncDialogs::RunWithWaitDialog(InventoryManager::Instance()->BuyAsync(_definition, count));
    if (!self || !self->IsOpened()) co_return;  // the player has left the screen
    self->Close();
    InventoryController::Instance()->OpenInventoryTab();
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

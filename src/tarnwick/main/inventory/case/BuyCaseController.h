#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/main/inventory/InventoryItemView.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/SliderField.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Lets the player choose how many of a case or box to buy, shows the price, and buys them.
class BuyCaseController : public TabController<BuyCaseController> {
    REFLECTED(BuyCaseController, TabController<BuyCaseController>)

  public:
    using DefinitionRef = InventoryManager::DefinitionRef;

    /// Throws InvalidOperationError, and stays closed, if the item has no price.
    void Show(const DefinitionRef& definition);

    void Init() override;

  protected:
    void OnOpen() override;
    void OnClose() override;
    void CloseOnDestroy() override {}

  private:
    void UpdateCost();
    void OnBuyClicked();
    Task<> BuyAsync(int count);

    Ref<InventoryItemView> _itemView;
    Ref<IntSlider> _countSlider;
    Ref<Button> _button;
    AssetRef<Sprite> _caseButtonSprite, _boxButtonSprite;
    Ref<SceneObject> _notEnoughFundsText;
    Ref<Image> _currencyTypeImage;
    Ref<Label> _costText;
    AssetRef<Sprite> _currencyGoldSprite, _currencyCoinsSprite;
    Color _currencyGoldColor, _currencyCoinsColor;
    Ref<CloseButton> _closeButton;

    // Set while the screen is open
    DefinitionRef _definition;
    CurrencyType _currency = CurrencyType::None;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

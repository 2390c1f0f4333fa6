#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The player's coins and gold, beside the inventory's tabs.
class CurrencyController : public TabController<CurrencyController> {
    REFLECTED(CurrencyController, TabController<CurrencyController>)

  public:
    void Init() override;
    void RefreshBalances();

  protected:
    void OnOpen() override;
    void OnClose() override;
    void CloseOnDestroy() override {}

  private:
    Ref<Label> _coinsText, _goldText;
    /// Opens the exchange of gold for coins.
    Ref<Button> _coinsButton;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "protocol/players/Texts.h"
#include "tarnwick/main/inventory/VideoAdsManager.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Exchanges gold for coins. If it opens because the player has too few coins, it shows how many are missing.
class CoinCurrencyController : public TabController<CoinCurrencyController>, public RewardedVideoListener {
    REFLECTED(CoinCurrencyController, TabController<CoinCurrencyController>)

  public:
    static constexpr int ExchangeGoldCost = ServiceProtocol::GoldForCoins;

    void ShowShortfall(int coins);

    void Init() override;

    // --- No video is offered for coins ---

    void OnVideoShown() override {}
    void OnVideoCompleted() override {}
    void OnVideoHidden() override {}
    void OnVideoAvailable() override {}
    void OnVideoOtherState() override {}

  protected:
    void OnOpen() override;
    void OnClose() override { _shortfall = 0; }
    void CloseOnDestroy() override {}

  private:
    static bool CanExchange();
    void Exchange();
    Task<> ExchangeAsync();

    Ref<CloseButton> _closeButton;
    Ref<Button> _exchangePack;
    /// Its text has markup, to colour the amount.
    Ref<Label> _notEnoughFundsText;
    Color _coinColor;

    int _shortfall = 0;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

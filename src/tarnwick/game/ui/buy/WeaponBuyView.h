#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {
class GameController;
}

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

/// Where the player gets weapons. The controller says what there is, what he may have, and gives it to him.
class WeaponBuyView : public View {
    REFLECTED(WeaponBuyView, View)

  public:
    // --- Set-up ---

    /// Once. ArgumentNullError without a controller.
    void Bind(const Ref<GameController>& controller);
    /// Weapons cost something: prices and the player's money are shown.
    void SetMoneyMode(bool costsMoney);
    void SetTimeLeftTitle(const std::string& title);
    void SetCloseHandler(Action<> handler) { _closeHandler = std::move(handler); }

    // --- While it is open ---

    /// Each time on the first category.
    void Show() override;
    /// The same without opening it: after the money was set anew.
    void Reset();
    /// Red below 10 seconds.
    void SetTimeLeft(float seconds);

  private:
    Action<> _closeHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary

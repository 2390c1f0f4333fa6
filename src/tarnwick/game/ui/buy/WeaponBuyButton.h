#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

/// Opens the weapons, as the key B does.
class WeaponBuyButton : public View {
    REFLECTED(WeaponBuyButton, View)

  public:
    void SetClickHandler(Action<> handler) { _clickHandler = std::move(handler); }

  private:
    Action<> _clickHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary

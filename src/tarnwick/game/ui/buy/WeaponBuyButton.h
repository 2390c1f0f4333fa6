#pragma once

#include "engine/canvas/PointerEvent.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

/// Opens the list of weapons, as the B key does.
class WeaponBuyButton : public View, public PointerClickListener {
    REFLECTED(WeaponBuyButton, View)

  public:
    void SetClickHandler(Action<> handler) { _clickHandler = std::move(handler); }

    void OnPointerClick(const PointerEvent& event) override;

  protected:
    void EachFrame() override;

  private:
    Action<> _clickHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary

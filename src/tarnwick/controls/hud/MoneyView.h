#pragma once

#include "engine/canvas/Label.h"
#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// The player's money, in the modes in which weapons cost something.
class MoneyView : public HudComponentView {
    REFLECTED(MoneyView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override {
        GetObject()->SetActive(bool(player));
    }
    void Refresh(const Ref<Player::PlayerController>& player) override;

  private:
    Ref<Label> _text;
    std::optional<int> _shownMoney;
};

}  // namespace Vornhelm::Tarnwick::Controls

#pragma once

#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// The player's money, in the modes in which weapons cost something.
class MoneyView : public HudComponentView {
    REFLECTED(MoneyView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;
};

}  // namespace Vornhelm::Tarnwick::Controls

#pragma once

#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// From where the player is hit: a mark for each attacker, which turns as the player turns.
class HitIndicatorView : public HudComponentView {
    REFLECTED(HitIndicatorView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;
};

}  // namespace Vornhelm::Tarnwick::Controls

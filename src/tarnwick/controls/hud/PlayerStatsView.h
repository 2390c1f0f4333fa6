#pragma once

#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// Health and armour. Scene files call it Controls::PlayerStatsView, as the profile has one too.
class PlayerStatsView : public HudComponentView {
    REFLECTED(PlayerStatsView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;
};

}  // namespace Vornhelm::Tarnwick::Controls

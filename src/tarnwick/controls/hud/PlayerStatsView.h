#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// Health and armour. Scene files call it Controls::PlayerStatsView, because the profile has another
/// PlayerStatsView.
class PlayerStatsView : public HudComponentView {
    REFLECTED(PlayerStatsView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override {}
    void Refresh(const Ref<Player::PlayerController>& player) override;

  private:
    Ref<Image> _hpImg, _armorImg, _hpFillImg, _armorFillImg;
    Ref<Label> _hpText, _armorText;
    Color _normalColor, _criticalColor;
};

}  // namespace Vornhelm::Tarnwick::Controls

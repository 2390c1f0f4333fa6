#pragma once

#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// A mark at the crosshair when the player's shot has hit somebody, and another one when it has killed him.
class HitMarkerView : public HudComponentView {
    REFLECTED(HitMarkerView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;
};

}  // namespace Vornhelm::Tarnwick::Controls

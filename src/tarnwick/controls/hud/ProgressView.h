#pragma once

#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// How far an action is that takes a while: of the weapon in hand or of the kit, if they are an
/// `ActionProgressSource`.
class ProgressView : public HudComponentView {
    REFLECTED(ProgressView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;
};

}  // namespace Vornhelm::Tarnwick::Controls

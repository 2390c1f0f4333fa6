#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// How long nothing can hurt the player who has just come.
class UntouchableView : public HudComponentView {
    REFLECTED(UntouchableView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;

  private:
    Ref<Image> _progressImage;
};

}  // namespace Vornhelm::Tarnwick::Controls

#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// How long a player who has just spawned is still protected.
class UntouchableView : public HudComponentView {
    REFLECTED(UntouchableView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;

  private:
    Ref<Image> _progressImage;
};

}  // namespace Vornhelm::Tarnwick::Controls

#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// The progress of an action that takes a while. Its source is the weapon in hand if that is an
/// `ActionProgressSource`, or else the kit.
class ProgressView : public HudComponentView {
    REFLECTED(ProgressView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override { GetObject()->SetActive(false); }
    void Refresh(const Ref<Player::PlayerController>& player) override;

  private:
    Ref<Image> _actionImage, _progressIndicator;
    Ref<Label> _actionText, _timeText;
};

}  // namespace Vornhelm::Tarnwick::Controls

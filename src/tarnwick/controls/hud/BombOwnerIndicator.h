#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// Tells players that they carry the bomb, and whether they can plant it here.
class BombOwnerIndicator : public HudComponentView {
    REFLECTED(BombOwnerIndicator, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;

  protected:
    void EachFrame() override;

  private:
    Ref<Image> _image;
    Color _carriedColor, _inSiteColor;
    bool _isInSite = false;
};

}  // namespace Vornhelm::Tarnwick::Controls

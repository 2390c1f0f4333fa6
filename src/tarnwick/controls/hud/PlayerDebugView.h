#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// The recoil of the gun in hand, for developers. No match has it unless somebody adds it to its display.
class PlayerDebugView : public HudComponentView {
    REFLECTED(PlayerDebugView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override {}
    void Refresh(const Ref<Player::PlayerController>& player) override;
    /// Takes away all holes that bullets have left.
    void ClearDecals();

  private:
    Ref<Image> _gunRecoilProgresBar;
};

}  // namespace Vornhelm::Tarnwick::Controls

#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// The recoil of the gun in hand and the cycle of the steps, for developers: UI/Hud/PlayerDebug. No match has
/// it unless somebody adds it to its display.
class PlayerDebugView : public HudComponentView {
    REFLECTED(PlayerDebugView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override {}
    void Refresh(const Ref<Player::PlayerController>& player) override;
    /// Takes away all holes that bullets have left.
    void ClearDecals();

  protected:
    void WhenCreated() override { _clearDecalsButton->Clicked().Add(this, &PlayerDebugView::ClearDecals); }

  private:
    Ref<Image> _gunRecoilProgresBar;
    /// As the legs show it, and as each foot is heard.
    Ref<Image> _footstepProgresAnimation, _footstepProgres, _footstepProgresHalf;
    Ref<Button> _clearDecalsButton;
};

}  // namespace Vornhelm::Tarnwick::Controls

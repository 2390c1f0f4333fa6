#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// Shows developers the recoil of the gun in hand and the footstep cycle. Not part of any match unless
/// UI/Hud/PlayerDebug is added to the HUD.
class PlayerDebugView : public HudComponentView {
    REFLECTED(PlayerDebugView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override {}
    void Refresh(const Ref<Player::PlayerController>& player) override;
    /// Removes all marks of bullets and knives.
    void ClearDecals();

  protected:
    void WhenCreated() override { _clearDecalsButton->Clicked().Add(this, &PlayerDebugView::ClearDecals); }

  private:
    Ref<Image> _gunRecoilProgresBar;
    /// The cycle as the legs show it, and as each foot is heard.
    Ref<Image> _footstepProgresAnimation, _footstepProgres, _footstepProgresHalf;
    Ref<Button> _clearDecalsButton;
};

}  // namespace Vornhelm::Tarnwick::Controls

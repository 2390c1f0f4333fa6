#pragma once

#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// Recoil and the rhythm of steps, for developers. No match has it unless somebody adds it to its display.
class PlayerDebugView : public HudComponentView {
    REFLECTED(PlayerDebugView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;
    /// Takes away all holes that bullets have left.
    void ClearDecals();
};

}  // namespace Vornhelm::Tarnwick::Controls

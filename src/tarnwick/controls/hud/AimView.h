#pragma once

#include "tarnwick/controls/hud/HudComponentView.h"
#include "tarnwick/settings/ControlsSettingsStore.h"

namespace Vornhelm::Tarnwick::Controls {

/// The crosshair, the scope and the red dot: what the player aims with.
class AimView : public HudComponentView {
    REFLECTED(AimView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;

    // --- As the player has set it ---

    void SetSightStyle(Settings::AimSightType style);
    /// A colour like "#3b9110". An empty text changes nothing, nor does one that is no colour.
    void SetSightColor(const std::string& color);
};

}  // namespace Vornhelm::Tarnwick::Controls

#pragma once

#include "tarnwick/controls/hud/IHudComponent.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Settings {
struct ControlsSettings;
}

namespace Vornhelm::Tarnwick::Controls {

class TouchController;

/// The head-up display of whoever is played or watched. It belongs to `PlayerControls`.
class HUDView : public View {
    REFLECTED(HUDView, View)

  public:
    // --- Set-up ---

    /// Once. The swipe area of the touch controls opens the weapon wheel.
    void Initialize(const Ref<TouchController>& touchController);
    /// A further piece, refreshed behind all others. The present player is not announced to it.
    void AddComponent(const Ref<IHudComponent>& component);
    /// Crosshair, and the places of weapon and ammunition.
    void ApplyControlsSettings(const Settings::ControlsSettings& settings);

    /// Tells all pieces. Without a player the display is hidden.
    void SetPlayer(const Ref<Player::PlayerController>& player);

    // --- The weapon wheel ---

    void ShowItemSelect();
    /// See ItemSelectView.
    void HighlightItem(int item);
    void HideItemSelect();
};

}  // namespace Vornhelm::Tarnwick::Controls

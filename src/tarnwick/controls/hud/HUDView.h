#pragma once

#include "tarnwick/controls/hud/IHudComponent.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Settings {
struct ControlsSettings;
}

namespace Vornhelm::Tarnwick::Controls {

class AimView;
class ItemSelectView;
class TouchController;
class WeaponInfoView;

/// The head-up display of whoever is played or watched. It belongs to `PlayerControls`, on the same object.
/// Its pieces are all that lies below it and is an `IHudComponent`.
class HUDView : public View {
    REFLECTED(HUDView, View)

  public:
    // --- Set-up ---

    /// Once. The swipe area of the touch controls opens the weapon wheel.
    void Initialize(const Ref<TouchController>& touchController);
    /// A further piece, refreshed behind all others. The present player is not announced to it.
    void AddComponent(const Ref<IHudComponent>& component) { _components.push_back(component); }
    /// Crosshair, and the places of weapon and ammunition.
    void ApplyControlsSettings(const Settings::ControlsSettings& settings);

    /// Tells all pieces. Without a player the display is hidden, and the controls with it.
    void SetPlayer(const Ref<Player::PlayerController>& player);

    // --- The weapon wheel ---

    void ShowItemSelect();
    /// See ItemSelectView.
    void HighlightItem(int item);
    void HideItemSelect();

  protected:
    void EachFrame() override;

  private:
    Ref<AimView> _aimView;
    Ref<WeaponInfoView> _weaponInfoView;
    Ref<ItemSelectView> _itemSelectView;

    std::vector<Ref<IHudComponent>> _components;
    Ref<Player::PlayerController> _player;
};

}  // namespace Vornhelm::Tarnwick::Controls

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

/// The HUD of the player who is controlled or watched. It belongs to the `PlayerControls` of the same object.
/// Its components are all `IHudComponent`s below it, and those that are added later.
class HUDView : public View {
    REFLECTED(HUDView, View)

  public:
    // --- Set-up ---

    /// Must be called once. The swipe area of the touch controls opens the weapon wheel.
    void Initialize(const Ref<TouchController>& touchController);
    /// Adds a component, which is refreshed after the existing ones. Does not call its SetPlayer for the
    /// current player.
    void AddComponent(const Ref<IHudComponent>& component) { _components.push_back(component); }
    /// Applies the crosshair's style and colour, and the placement of weapon and ammunition.
    void ApplyControlsSettings(const Settings::ControlsSettings& settings);

    /// Passes the player to all components. Without a player, the HUD and the controls are hidden.
    void SetPlayer(const Ref<Player::PlayerController>& player);

    // --- The weapon wheel ---

    void ShowItemSelect();
    /// Items 1 to 4 are the weapon slots; 0 is the middle.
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

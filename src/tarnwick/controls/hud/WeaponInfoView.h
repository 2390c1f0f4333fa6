#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/controls/hud/AmmoView.h"
#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponController;
}

namespace Vornhelm::Tarnwick::Controls {

/// The weapon in hand and its ammunition.
class WeaponInfoView : public HudComponentView {
    REFLECTED(WeaponInfoView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;

    // --- Parts, for the layout of the controls ---

    const Ref<Image>& WeaponImage() const { return _weaponImage; }
    const Ref<Controls::AmmoView>& AmmoView() const { return _ammoView; }

  private:
    void ShowWeapon(const Inventory::WeaponController& weapon);

    Ref<Image> _weaponImage, _weaponGlowImage;
    Ref<Controls::AmmoView> _ammoView;
    Ref<Inventory::WeaponController> _weapon;  // the one that is shown
};

}  // namespace Vornhelm::Tarnwick::Controls

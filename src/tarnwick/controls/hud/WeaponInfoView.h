#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/controls/hud/AmmoView.h"
#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

/// The weapon in hand and its ammunition.
class WeaponInfoView : public HudComponentView {
    REFLECTED(WeaponInfoView, HudComponentView)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;

    // --- Its parts, for the screen on which players arrange their controls ---

    const Ref<Image>& WeaponImage() const { return _weaponImage; }
    const Ref<Controls::AmmoView>& AmmoView() const { return _ammoView; }

  private:
    Ref<Image> _weaponImage;
    Ref<Controls::AmmoView> _ammoView;
};

}  // namespace Vornhelm::Tarnwick::Controls

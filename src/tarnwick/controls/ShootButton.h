#pragma once

#include "tarnwick/controls/InteractableButton.h"
#include "tarnwick/controls/WeaponTypeIcon.h"
#include "tarnwick/controls/hud/IHudComponent.h"

namespace Vornhelm::Tarnwick::Controls {

/// The fire button. Its icon shows what it does with the weapon in hand.
class ShootButton : public InteractableButton, public IHudComponent {
    REFLECTED(ShootButton, InteractableButton)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override {}
    void Refresh(const Ref<Player::PlayerController>& player) override;

  private:
    std::vector<WeaponTypeIcon> _icons;
    Ref<Image> _iconImage;
    std::optional<Inventory::WeaponType> _shownType;
};

}  // namespace Vornhelm::Tarnwick::Controls

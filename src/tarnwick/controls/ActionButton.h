#pragma once

#include "tarnwick/controls/InteractableButton.h"
#include "tarnwick/controls/WeaponTypeIcon.h"
#include "tarnwick/controls/hud/IHudComponent.h"

namespace Vornhelm::Tarnwick::Controls {

/// Uses the kit that the player carries. Only visible where the kit can be used.
class ActionButton : public InteractableButton, public IHudComponent {
    REFLECTED(ActionButton, InteractableButton)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override { SetShown(false); }
    void Refresh(const Ref<Player::PlayerController>& player) override;

  private:
    void SetShown(bool isShown) { GetObject()->SetActive(isShown); }

    std::vector<WeaponTypeIcon> _icons;
    Ref<Image> _iconImage;
    std::optional<Inventory::WeaponType> _shownType;
};

}  // namespace Vornhelm::Tarnwick::Controls

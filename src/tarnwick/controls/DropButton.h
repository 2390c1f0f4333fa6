#pragma once

#include "tarnwick/controls/InteractableButton.h"
#include "tarnwick/controls/hud/IHudComponent.h"

namespace Vornhelm::Tarnwick::Controls {

/// The button that drops the weapon in hand. Only visible if the match and the weapon allow that.
class DropButton : public InteractableButton, public IHudComponent {
    REFLECTED(DropButton, InteractableButton)

  public:
    void SetPlayer(const Ref<Player::PlayerController>& player) override { SetShown(false); }
    void Refresh(const Ref<Player::PlayerController>& player) override;

  private:
    void SetShown(bool isShown) { GetObject()->SetActive(isShown); }
};

}  // namespace Vornhelm::Tarnwick::Controls

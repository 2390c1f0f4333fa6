#include "tarnwick/controls/DropButton.h"

#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(DropButton)

void DropButton::Refresh(const Ref<Player::PlayerController>& player) {
    if (!Inventory::WeaponDropManager::HasInstance()) return;
    const auto& weapon = player->WeaponryController()->CurrentWeapon();
    const auto controls = PlayerControls::Instance();
    const bool areTouched = !controls || controls->SourceType() == InputSourceType::TouchScreen;
    SetShown(areTouched && player->IsLocal() && weapon && weapon->CanDrop());
}

}  // namespace Vornhelm::Tarnwick::Controls

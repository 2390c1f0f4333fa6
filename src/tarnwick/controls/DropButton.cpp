#include "tarnwick/controls/DropButton.h"

#include "tarnwick/player/PlayerController.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(DropButton)

void DropButton::Refresh(const Ref<Player::PlayerController>& player) {
    if (!Inventory::WeaponDropManager::HasInstance()) return;
    const auto& weapon = player->WeaponryController()->CurrentWeapon();
    SetShown(player->IsLocal() && weapon && weapon->CanDrop());
}

}  // namespace Vornhelm::Tarnwick::Controls

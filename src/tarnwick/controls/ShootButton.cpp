#include "tarnwick/controls/ShootButton.h"

#include "tarnwick/player/PlayerController.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponryController.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(ShootButton, _icons, _iconImage)

void ShootButton::Refresh(const Ref<Player::PlayerController>& player) {
    const auto& weapon = player->WeaponryController()->CurrentWeapon();
    const auto type = weapon ? weapon->Type() : Inventory::WeaponType::None;
    if (type == _shownType) return;
    _shownType = type;
    WeaponTypeIcon::Show(_iconImage, _icons, type);
}

}  // namespace Vornhelm::Tarnwick::Controls

#include "tarnwick/controls/ActionButton.h"

#include "tarnwick/player/PlayerController.h"
#include "tarnwick/weapons/KitController.h"
#include "tarnwick/weapons/WeaponryController.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(ActionButton, _icons, _iconImage)

void ActionButton::Refresh(const Ref<Player::PlayerController>& player) {
    const auto kit = player->WeaponryController()->Kit();
    const bool isUsable = player->IsLocal() && kit && kit->CanUse();
    SetShown(isUsable);
    if (!isUsable || kit->Type() == _shownType) return;
    _shownType = kit->Type();
    WeaponTypeIcon::Show(_iconImage, _icons, kit->Type());
}

}  // namespace Vornhelm::Tarnwick::Controls

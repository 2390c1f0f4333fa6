#include "tarnwick/controls/WeaponTypeIcon.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(WeaponTypeIcon, _weaponType, _icon)

void WeaponTypeIcon::Show(const Ref<Image>& image, const std::vector<WeaponTypeIcon>& icons,
                          Inventory::WeaponType type) {
    const auto found = std::ranges::find(icons, type, &WeaponTypeIcon::_weaponType);
    image->SetEnabled(found != icons.end());
    if (found != icons.end()) image->SetSprite(found->_icon);
}

}  // namespace Vornhelm::Tarnwick::Controls

#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/weapons/WeaponState.h"

namespace Vornhelm::Tarnwick::Controls {

/// The icon that a button shows for weapons of one type.
struct WeaponTypeIcon {
    RECORD(WeaponTypeIcon)

    /// Hides the image if the type has no icon.
    static void Show(const Ref<Image>& image, const std::vector<WeaponTypeIcon>& icons,
                     Inventory::WeaponType type);

    Inventory::WeaponType _weaponType = Inventory::WeaponType::None;
    AssetRef<Sprite> _icon;
};

}  // namespace Vornhelm::Tarnwick::Controls

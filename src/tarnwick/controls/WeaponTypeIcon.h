#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/weapons/WeaponState.h"

namespace Vornhelm::Tarnwick::Controls {

/// What a button shows for weapons of one type.
struct WeaponTypeIcon {
    RECORD(WeaponTypeIcon)

    /// Nothing is shown for a type without an icon.
    static void Show(const Ref<Image>& image, const std::vector<WeaponTypeIcon>& icons,
                     Inventory::WeaponType type);

    Inventory::WeaponType _weaponType = Inventory::WeaponType::None;
    AssetRef<Sprite> _icon;
};

}  // namespace Vornhelm::Tarnwick::Controls

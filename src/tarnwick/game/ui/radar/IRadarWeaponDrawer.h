#pragma once

#include "engine/math/Color.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/inventory/WeaponId.h"

namespace Engine {
class Sprite;
}

namespace Vornhelm::Tarnwick::Player {
class PlayerController;
}

namespace Vornhelm::Tarnwick::Game::Radar {

/// Determines how the radar shows weapons of one kind that are on the ground. The viewer is the player whose
/// radar it is; null stands for the local player. `spotted` means that the viewer's team currently sees the
/// weapon.
class IRadarWeaponDrawer {
  public:
    virtual ~IRadarWeaponDrawer() = default;

    virtual Inventory::WeaponId WeaponId() const = 0;
    virtual bool IsShown(const Ref<Player::PlayerController>& viewer, bool spotted) const = 0;
    virtual AssetRef<Sprite> GetSprite(const Ref<Player::PlayerController>& viewer, bool spotted) const = 0;
    virtual Color GetColor(const Ref<Player::PlayerController>& viewer, bool spotted) const = 0;
};

}  // namespace Vornhelm::Tarnwick::Game::Radar

#pragma once

#include "engine/drawing/Sprite.h"
#include "tarnwick/game/ui/radar/IRadarWeaponDrawer.h"
#include "tarnwick/level/Team.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

/// The bomb on the ground. The raiders always see it on the radar, the guards only while one of them looks at
/// it.
struct DefuseBombDrawer : Radar::IRadarWeaponDrawer {
    RECORD(DefuseBombDrawer)
    using Viewer = Ref<Player::PlayerController>;

    const AssetRef<Sprite>& BombSprite() const { return _bombSprite; }

    Inventory::WeaponId WeaponId() const override { return Inventory::WeaponId::Bomb; }
    bool IsShown(const Viewer& viewer, bool spotted) const override;
    AssetRef<Sprite> GetSprite(const Viewer&, bool) const override { return _bombSprite; }
    Color GetColor(const Viewer& viewer, bool spotted) const override;

    AssetRef<Sprite> _bombSprite;  // also marks the carrier
    Color _trColor, _ctColor;      // by the viewer's team
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse

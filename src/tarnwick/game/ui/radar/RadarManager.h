#pragma once

#include "tarnwick/game/ui/radar/IRadarWeaponDrawer.h"
#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Game::Radar {

/// What the players of a team see together: each client tells all others which enemies and weapons come into
/// its sight and which leave it.
class RadarManager : public SceneNetworkBehavior<RadarManager> {
    REFLECTED(RadarManager, SceneNetworkBehavior<RadarManager>)

  public:
    /// Whose radar it is; none while nobody is watched.
    void BindPlayer(const Ref<Player::PlayerController>& player);

    /// Weapons without a drawer are not on the radar. DuplicateKeyError for a second one of the same weapon.
    void RegisterWeaponDrawer(const std::shared_ptr<IRadarWeaponDrawer>& drawer);
    using WeaponDrawerTable = OrderedMap<Inventory::WeaponId, std::shared_ptr<IRadarWeaponDrawer>>;
    const WeaponDrawerTable& WeaponDrawers() const { return _weaponDrawers; }

  private:
    WeaponDrawerTable _weaponDrawers;
};

}  // namespace Vornhelm::Tarnwick::Game::Radar

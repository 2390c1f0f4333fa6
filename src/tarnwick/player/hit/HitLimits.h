#pragma once

#include "engine/runtime/OrderedMap.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// Whether a hit can come from the weapon that it names. Who was hit by whom is the shooter's word; a changed
/// game would kill with a touch, with what is no weapon, or everybody at once.
///
/// Every client judges by the call alone and by those before it, which are the same for all. Hits may be up
/// to a second late and then come together, and one shot may go through several players: all that a real
/// weapon can do passes.
class HitLimits {
  public:
    /// Of a hit that is to count, at a moment of the server's time, in seconds. Ask also for those that all
    /// others have allowed before the own join: the next ones are judged by them.
    bool Allow(int32_t shooter, int32_t victim, double time, const HitData& hit,
               const Inventory::WeaponParameters& weapon);

  private:
    /// The last shot of a player. It may still hit others.
    struct Shot {
        double time = 0;  // as late as it must have been, had none before it been late
        Inventory::WeaponId weapon{};
        Vector3 direction;
        OrderedMap<int32_t, int> hits{};  // bones, by victim
    };
    OrderedMap<int32_t, Shot> _shots;
};

}  // namespace Vornhelm::Tarnwick::Player::Hit

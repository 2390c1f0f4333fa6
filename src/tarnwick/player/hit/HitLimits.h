#pragma once

#include "engine/runtime/OrderedMap.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// Checks whether a hit can come from the weapon that it names, by damage, armour penetration and the time
/// since the last shot. Where the shot went is taken on trust from the shooter.
///
/// All clients decide alike, from the same hits in the same order. Whatever a weapon can do is allowed, even
/// if it arrives late: hits that were held up on the way count when they arrive together.
class HitLimits {
  public:
    /// `time` is in seconds of server time.
    bool Allow(int32_t shooter, int32_t victim, double time, const HitData& hit,
               const Inventory::WeaponParameters& weapon);

  private:
    /// The last shot of a weapon. Further hits with the same direction belong to it.
    struct Shot {
        double time = 0;  // of the call, or one interval after the previous shot, if that is later
        Vector3 direction;
        OrderedMap<int32_t, int> hits{};  // by victim
    };
    OrderedMap<int32_t, OrderedMap<Inventory::WeaponId, Shot>> _shots;  // by shooter
};

}  // namespace Vornhelm::Tarnwick::Player::Hit

#pragma once

#include "engine/runtime/OrderedMap.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// Whether a hit can come from the weapon that it names: how much it takes, and how soon it follows the last
/// one. All else about it is the shooter's word.
///
/// All clients judge alike, by the call and by those before it. All that a weapon can do passes, however late
/// it comes: hits that were held up on the way count once they arrive together.
class HitLimits {
  public:
    /// At a moment of the server's time, in seconds.
    bool Allow(int32_t shooter, int32_t victim, double time, const HitData& hit,
               const Inventory::WeaponParameters& weapon);

  private:
    /// The last one of a weapon. It may still hit others.
    struct Shot {
        double time = 0;  // as late as it must have been, had none before it been late
        Vector3 direction;
        OrderedMap<int32_t, int> hits{};  // by victim
    };
    OrderedMap<int32_t, OrderedMap<Inventory::WeaponId, Shot>> _shots;  // by shooter
};

}  // namespace Vornhelm::Tarnwick::Player::Hit

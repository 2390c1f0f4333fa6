#pragma once

#include "engine/runtime/OrderedMap.h"
#include "realtime/RateLimit.h"
#include "realtime/View.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/player/sync/PlayerTrail.h"

namespace Vornhelm::Tarnwick::Player {
class PlayerController;
}

namespace Vornhelm::Tarnwick::Player::Hit {

/// Watches who hits others through the whole level. A hit says where it has met its victim, and from which
/// direction. So this client can follow the shot back, to where it has seen the shooter: a right one gets
/// through here, as it did in his game.
///
/// An honest player must never be doubted, whatever the networks of all of them do. So everything is believed
/// that can be true of somebody who saw the others late, and whom they saw late: that the victim was where he
/// has been in the last seconds, and that the shooter stood some metres away from where he was seen. Who hits
/// others from behind the next corner is not found out.
class HitWitness {
  public:
    using Places = std::vector<PlayerTrail::Place>;

    /// A hit has counted. This client doubts the shooter when too many of his cannot be true.
    void Watch(const Realtime::MessageInfo& call, PlayerController& shooter, const PlayerController& victim,
               const HitData& hit);

    /// Whether it can be true, when these are the places where the two may have been.
    static bool IsPossible(const HitData& hit, const Places& shooter, const Places& victim);

  private:
    OrderedMap<int32_t, Realtime::RateLimit> _patience;  // with each shooter, by actor number
};

}  // namespace Vornhelm::Tarnwick::Player::Hit

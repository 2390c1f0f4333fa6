#pragma once

#include "tarnwick/player/hit/DamageModel.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// Sends a shot through the level. It loses power in everything that it goes through, and ends when none is
/// left.
///
/// Each player is represented by one capsule; the shapes of the bones are only tested if the shot hits it. A
/// shot hits each player at most once.
class HitCaster {
  public:
    static constexpr float MaxDistance = 1000;  // metres

    /// `distance` is the maximum distance to the first thing that the shot hits.
    static HitCastResult CastHit(const Vector3& start, const Vector3& direction, float distance,
                                 const DamageModel& model);
    static HitCastResult CastHit(const Vector3& start, const Vector3& direction, const DamageModel& model) {
        return CastHit(start, direction, MaxDistance, model);
    }
};

}  // namespace Vornhelm::Tarnwick::Player::Hit

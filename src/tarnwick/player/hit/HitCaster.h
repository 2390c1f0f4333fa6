#pragma once

#include "tarnwick/player/hit/DamageModel.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// Sends a shot through the level. It loses power in what it goes through, and ends when none is left.
///
/// Players are met by one capsule each; only where it meets one are the shapes of his bones looked for. A
/// shot hits each player once.
class HitCaster {
  public:
    static constexpr float MaxDistance = 1000;  // metres

    /// Up to the first thing that it meets it goes no farther than `distance`.
    static HitCastResult CastHit(const Vector3& start, const Vector3& direction, float distance,
                                 const DamageModel& model);
    static HitCastResult CastHit(const Vector3& start, const Vector3& direction, const DamageModel& model) {
        return CastHit(start, direction, MaxDistance, model);
    }
};

}  // namespace Vornhelm::Tarnwick::Player::Hit

#pragma once

#include "tarnwick/player/movement/CurveParameters.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// Finds curves by their ids. They stay for good, as all players have the same.
class CurveRegistry {
  public:
    /// The first one with an id wins. One without an id is an error, which is recorded.
    static void Register(const CurveParameters& parameters);
    /// Null for an unknown id, which is recorded as an error.
    static const CurveParameters* Get(int32_t id);
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

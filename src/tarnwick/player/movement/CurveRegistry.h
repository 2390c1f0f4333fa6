#pragma once

#include "tarnwick/player/movement/CurveParameters.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// Finds curves by their ids. They are never removed, because all players share them.
class CurveRegistry {
  public:
    /// Does nothing if the id is already registered. Records an error if the curve has no id.
    static void Register(const CurveParameters& parameters);
    /// Returns null for an unknown id, and records an error.
    static const CurveParameters* Get(int32_t id);
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

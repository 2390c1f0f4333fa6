#pragma once

#include <optional>

#include "engine/physics/Physics.h"

namespace Vornhelm::Tarnwick::Player {

/// Looks for the ground below a player.
class Raycaster {
  public:
    /// Returns the first hit within `distance` metres.
    static std::optional<Engine::RayHit> Cast(const Engine::Vector3& origin, const Engine::Vector3& direction,
                                              float distance) {
        return Engine::Physics::Raycast(origin, direction, distance);
    }
};

}  // namespace Vornhelm::Tarnwick::Player

#pragma once

#include <optional>

#include "engine/physics/Collider.h"
#include "engine/scene/Layers.h"

namespace Engine {

/// Where a cast met a collider.
struct RayHit {
    Vector3 point;
    Vector3 normal;  // of the surface, length 1
    float distance = 0;
    Ref<Collider> collider;
};

/// Looks along straight lines through the world.
///
/// A cast sees every change made before it, in the same call too: colliders that were moved, switched or put
/// on another layer. It meets triggers. It does not meet a collider that contains its start, and surfaces
/// only from their front.
class Physics {
  public:
    /// What bodies fall by, in metres per second squared.
    static constexpr Vector3 Gravity{0, -9.81f, 0};

    /// The nearest hit within `length` metres. The direction may have any length; a zero one meets nothing,
    /// nor does a length of 0 or less.
    static std::optional<RayHit> Raycast(const Vector3& start, const Vector3& direction, float length,
                                         Layers::Mask layers = Layers::Default());
    /// The nearest hit on the way from one point to the other.
    static std::optional<RayHit> Linecast(const Vector3& from, const Vector3& to,
                                          Layers::Mask layers = Layers::Default());
};

}  // namespace Engine

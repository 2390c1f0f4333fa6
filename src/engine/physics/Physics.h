#pragma once

#include <optional>

#include "engine/physics/Collider.h"
#include "engine/scene/Layers.h"

namespace Engine {

/// Where a cast hit a collider.
struct RayHit {
    Vector3 point;
    Vector3 normal;  // of the surface, length 1
    float distance = 0;
    Ref<Collider> collider;
};

/// Casts straight lines through the world.
///
/// A cast takes all earlier changes into account, even those made one line before it: colliders that were
/// moved, enabled, disabled or put on a different layer. It hits triggers. It does not hit colliders that
/// contain its start, and hits surfaces only from their front.
class Physics {
  public:
    /// The acceleration of falling bodies, in metres per second squared.
    static constexpr Vector3 Gravity{0, -9.81f, 0};

    /// Returns the nearest hit within `length` metres. The direction may have any length. Nothing is hit if
    /// it is zero or `length` is 0 or less.
    static std::optional<RayHit> Raycast(const Vector3& start, const Vector3& direction, float length,
                                         Layers::Mask layers = Layers::Default());
    /// Returns the nearest hit between two points.
    static std::optional<RayHit> Linecast(const Vector3& from, const Vector3& to,
                                          Layers::Mask layers = Layers::Default());
};

}  // namespace Engine

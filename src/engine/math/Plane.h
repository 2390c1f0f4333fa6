#pragma once

#include <optional>

#include "engine/math/Vector3.h"

namespace Engine {

/// A half-line. The direction has length 1 where distances along it matter.
struct Ray {
    Vector3 origin;
    Vector3 direction;

    constexpr Vector3 At(float distance) const { return origin + direction * distance; }
};

/// All points p with Dot(normal, p) + distance = 0; the normal has length 1 and points to the positive side.
struct Plane {
    Vector3 normal;
    float distance = 0;

    static Plane Through(const Vector3& point, const Vector3& normal) {
        const Vector3 unit = normal.Normalized();
        return {unit, -Vector3::Dot(unit, point)};
    }

    /// Positive on the side of the normal.
    constexpr float DistanceTo(const Vector3& point) const { return Vector3::Dot(normal, point) + distance; }

    /// Returns the distance along a ray to the plane, or nullopt if the ray is parallel to it or points away
    /// from it.
    constexpr std::optional<float> Hit(const Ray& ray) const {
        const float speed = Vector3::Dot(normal, ray.direction);
        const float along = speed == 0 ? -1 : -DistanceTo(ray.origin) / speed;
        if (!(along >= 0)) return std::nullopt;
        return along;
    }
};

}  // namespace Engine

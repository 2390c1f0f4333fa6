#pragma once

#include <algorithm>

#include "engine/math/Matrix4.h"

namespace Engine {

/// An axis-aligned box, given by its centre and half its size.
struct Bounds {
    Vector3 center;
    Vector3 extents;

    static constexpr Bounds FromSize(const Vector3& center, const Vector3& size) {
        return {center, size / 2};
    }
    static constexpr Bounds FromCorners(const Vector3& min, const Vector3& max) {
        return {(min + max) / 2, (max - min) / 2};
    }

    constexpr bool operator==(const Bounds&) const = default;
    constexpr Vector3 Min() const { return center - extents; }
    constexpr Vector3 Max() const { return center + extents; }
    constexpr Vector3 Size() const { return extents * 2; }

    /// A point on a face is inside.
    constexpr bool Contains(const Vector3& point) const {
        const Vector3 min = Min(), max = Max();
        return point.x >= min.x && point.y >= min.y && point.z >= min.z &&  //
               point.x <= max.x && point.y <= max.y && point.z <= max.z;
    }
    /// Boxes that touch intersect.
    constexpr bool Intersects(const Bounds& other) const {
        const Vector3 min = Min(), max = Max(), low = other.Min(), high = other.Max();
        return low.x <= max.x && low.y <= max.y && low.z <= max.z &&  //
               min.x <= high.x && min.y <= high.y && min.z <= high.z;
    }
    /// Whether a camera may see part of it. May be true for a box next to a corner of the view, but is never
    /// false for one in view.
    bool IsInView(const ViewPlanes& planes) const {
        return std::all_of(planes.begin(), planes.end(), [this](const Plane& plane) {
            const Vector3& n = plane.normal;
            const float reach =
                std::abs(n.x) * extents.x + std::abs(n.y) * extents.y + std::abs(n.z) * extents.z;
            return plane.DistanceTo(center) >= -reach;
        });
    }

    /// Returns the smallest box that contains this one and a point or another box.
    Bounds Including(const Vector3& point) const { return Including(Bounds{point, {}}); }
    Bounds Including(const Bounds& other) const {
        const Vector3 min = Min(), max = Max(), low = other.Min(), high = other.Max();
        return FromCorners({std::min(min.x, low.x), std::min(min.y, low.y), std::min(min.z, low.z)},
                           {std::max(max.x, high.x), std::max(max.y, high.y), std::max(max.z, high.z)});
    }
    /// Returns the box around this one after a transformation without perspective.
    Bounds TransformedBy(const Matrix4& matrix) const {
        const Vector3 x = matrix.TransformDirection({extents.x, 0, 0});
        const Vector3 y = matrix.TransformDirection({0, extents.y, 0});
        const Vector3 z = matrix.TransformDirection({0, 0, extents.z});
        return {matrix.TransformPoint(center),
                {std::abs(x.x) + std::abs(y.x) + std::abs(z.x), std::abs(x.y) + std::abs(y.y) + std::abs(z.y),
                 std::abs(x.z) + std::abs(y.z) + std::abs(z.z)}};
    }
};

}  // namespace Engine

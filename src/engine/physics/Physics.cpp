#include "engine/physics/Physics.h"

#include "engine/physics/ColliderTree.h"

namespace Engine {

std::optional<RayHit> Physics::Raycast(const Vector3& start, const Vector3& direction, float length,
                                       Layers::Mask layers) {
    const PreciseVector way = direction;
    const double size = way.Length();
    // The negated comparisons also reject NaN.
    if (!(length > 0) || !(size > 0) || !std::isfinite(size) || !std::isfinite(start.LengthSquared())) {
        return std::nullopt;
    }
    return ColliderTree::Current().Cast(start, way * (1 / size), double(length), layers);
}

std::optional<RayHit> Physics::Linecast(const Vector3& from, const Vector3& to, Layers::Mask layers) {
    const PreciseVector way = PreciseVector(to) - from;
    const double length = way.Length();
    if (!(length > 0) || !std::isfinite(length)) return std::nullopt;
    return ColliderTree::Current().Cast(from, way * (1 / length), length, layers);
}

}  // namespace Engine

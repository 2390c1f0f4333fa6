#pragma once

#include <limits>
#include <memory>

#include "engine/math/Bounds.h"
#include "engine/physics/Obstacles.h"
#include "engine/physics/PreciseVector.h"

class btCollisionShape;

namespace Engine {

/// A straight line that is tested against colliders.
struct CastRay {
    /// How much larger boxes are on each side than their content: more than the rounding errors of floats at
    /// a distance of a kilometre.
    static constexpr float BoxMargin = 0.0005f;

    PreciseVector start;
    PreciseVector direction;  // of length 1, except in the space of a scaled mesh

    /// For quick tests against boxes.
    Vector3 origin;
    Vector3 inverse;  // of each component of the direction, finite even if that is 0

    CastRay(const PreciseVector& from, const PreciseVector& along)
        : start(from), direction(along), origin(from.Rounded()) {
        const auto invert = [](double part) {
            return float(1 / (std::abs(part) > 1e-30 ? part : std::copysign(1e-30, part)));
        };
        inverse = {invert(along.x), invert(along.y), invert(along.z)};
    }

    /// Returns the distance at which it enters a box, or infinity if it misses the box or enters it beyond
    /// `length`.
    float DistanceTo(const Vector3& min, const Vector3& max, float length) const {
        const float x1 = (min.x - origin.x) * inverse.x, x2 = (max.x - origin.x) * inverse.x;
        const float y1 = (min.y - origin.y) * inverse.y, y2 = (max.y - origin.y) * inverse.y;
        const float z1 = (min.z - origin.z) * inverse.z, z2 = (max.z - origin.z) * inverse.z;
        const float enter =
            std::max(std::max(std::min(x1, x2), std::min(y1, y2)), std::max(std::min(z1, z2), 0.f));
        const float leave =
            std::min(std::min(std::max(x1, x2), std::max(y1, y2)), std::min(std::max(z1, z2), length));
        return enter <= leave ? enter : std::numeric_limits<float>::infinity();
    }
};

/// The nearest surface that a cast has hit so far. Only nearer ones replace it.
struct CastHit {
    double distance;
    PreciseVector normal;
};

/// The shape of a collider, and its pose in the world.
class ColliderShape {
  public:
    /// A start that is at most this far outside counts as inside, because casts may continue from a hit. In
    /// metres; for a mesh, before scaling.
    static constexpr double Skin = 0.00002;

    virtual ~ColliderShape() = default;

    /// Sets the pose and returns the box around the shape in world space.
    virtual Bounds UpdatePose(const Vector3& position, const Quaternion& rotation, const Vector3& scale) = 0;
    virtual void Cast(const CastRay& ray, CastHit& nearest) const = 0;
    /// Adds its surface, or at least the part that is in the box.
    virtual void AddObstacles(const Bounds& space, Obstacles& obstacles) const = 0;

    /// Its counterpart in the physics library: scaled, with axes parallel to the object's.
    struct BodyPart {
        std::shared_ptr<btCollisionShape> shape;
        /// Its centre, relative to the object's position, along the object's axes.
        Vector3 center;
        float volume = 0;
    };
    virtual BodyPart MakeBodyPart() const = 0;
};

}  // namespace Engine

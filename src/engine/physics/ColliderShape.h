#pragma once

#include <limits>
#include <memory>

#include "engine/math/Bounds.h"
#include "engine/physics/Obstacles.h"
#include "engine/physics/Precise.h"

class btCollisionShape;

namespace Engine {

/// A straight line that looks for colliders.
struct CastRay {
    /// By how much boxes are larger on each side than what they hold: what floats lose at a distance of a
    /// kilometre.
    static constexpr float BoxMargin = 0.0005f;

    Precise start;
    Precise direction;  // of length 1, but after a change to the space of a scaled mesh

    /// For quick tests against boxes.
    Vector3 origin;
    Vector3 inverse;  // of each part of the direction, finite also where that is 0

    CastRay(const Precise& from, const Precise& along)
        : start(from), direction(along), origin(from.Rounded()) {
        const auto invert = [](double part) {
            return float(1 / (std::abs(part) > 1e-30 ? part : std::copysign(1e-30, part)));
        };
        inverse = {invert(along.x), invert(along.y), invert(along.z)};
    }

    /// How far along it enters a box; infinite when it misses it, or meets it only beyond `length`.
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

/// The nearest surface that a cast has met so far; only nearer ones replace it.
struct CastHit {
    double distance;
    Precise normal;
};

/// What a collider looks like and where it is in the world.
class ColliderShape {
  public:
    /// A start that is not farther outside than this counts as inside, in metres: casts go on from hits.
    static constexpr double Skin = 0.00002;

    virtual ~ColliderShape() = default;

    /// Gives the box around it in the world.
    virtual Bounds Place(const Vector3& position, const Quaternion& rotation, const Vector3& scale) = 0;
    virtual void Cast(const CastRay& ray, CastHit& nearest) const = 0;
    /// Adds its surface, at least as far as it lies in the box.
    virtual void AddObstacles(const Bounds& space, Obstacles& obstacles) const = 0;

    /// Its counterpart in the physics library, scaled, in axes parallel to the object's.
    struct BodyPart {
        std::shared_ptr<btCollisionShape> shape;
        /// Its own middle, from the object's position along the object's axes.
        Vector3 center;
        float volume = 0;
    };
    virtual BodyPart MakeBodyPart() const = 0;
};

}  // namespace Engine

#pragma once

#include <optional>
#include <vector>

#include "engine/math/Vector3.h"

namespace Engine {

struct UprightCapsule {
    Vector3 center;
    float radius;
    float core;  // half the length of its straight part

    Vector3 Low() const { return center - Vector3::Up * core; }
    Vector3 High() const { return center + Vector3::Up * core; }
    float Feet() const { return center.y - core - radius; }
};

/// The surfaces near a walking character.
class Obstacles {
  public:
    /// Adds a triangle that only stops characters on its front: the side from which its corners are
    /// clockwise. Ignores triangles without an area.
    void AddTriangle(const Vector3& a, const Vector3& b, const Vector3& c);
    void AddCapsule(const Vector3& a, const Vector3& b, float radius) { _capsules.push_back({a, b, radius}); }

    struct Overlap {
        float depth;
        Vector3 normal;  // from the obstacle to the capsule
        Vector3 point;   // on the obstacle
        bool isFlat;     // touches the inside of a face, not an edge
    };
    /// Returns everything that the capsule overlaps. The back of a surface is not touched, so that a
    /// character inside a solid can walk out.
    const std::vector<Overlap>& FindOverlaps(const UprightCapsule& capsule);
    /// Returns the height of the highest surface at x and z between two heights. Surfaces whose normal has a
    /// smaller y than `minNormalY` are too steep to count.
    std::optional<float> FindGround(float x, float z, float low, float high, float minNormalY) const;

  private:
    struct Triangle {
        Vector3 a, b, c;
        Vector3 normal;
        Vector3 min, max;
    };
    struct Capsule {
        Vector3 a, b;
        float radius;
    };
    void Touch(const UprightCapsule& capsule, const Triangle& triangle);

    std::vector<Triangle> _triangles;
    std::vector<Capsule> _capsules;
    std::vector<Overlap> _overlaps;
};

}  // namespace Engine

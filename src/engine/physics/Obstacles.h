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
    /// A triangle that stops from its front, where its corners run clockwise. One without an area is left
    /// out.
    void AddTriangle(const Vector3& a, const Vector3& b, const Vector3& c);
    void AddCapsule(const Vector3& a, const Vector3& b, float radius) { _capsules.push_back({a, b, radius}); }

    struct Overlap {
        float depth;
        Vector3 normal;  // from the obstacle to the capsule
        Vector3 point;   // on the obstacle
        bool isFlat;     // it touches the inside of a face, not an edge
    };
    /// All that the capsule overlaps. What lies on the back of a surface does not touch it, so that whoever
    /// stands in a solid can walk out.
    const std::vector<Overlap>& FindOverlaps(const UprightCapsule& capsule);
    /// How high the highest surface at x and z lies, between two heights. Steeper ones do not count.
    std::optional<float> FindGround(float x, float z, float low, float high, float leastNormalY) const;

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

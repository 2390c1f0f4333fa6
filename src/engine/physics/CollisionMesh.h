#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/physics/ColliderShape.h"

namespace Engine {

class Mesh;

/// The triangles of a mesh as colliders need them, in the mesh's own space. They lie in a tree of boxes, so
/// that a cast looks at few of them. Colliders of the same mesh share one.
class CollisionMesh {
  public:
    struct Triangle {
        Vector3 a, b, c;
    };
    struct Face {
        Precise normal;   // outwards, length 1
        double distance;  // Dot(normal, p) + distance is 0 on the face
    };
    /// The convex hull around a mesh.
    struct Hull {
        std::vector<Vector3> corners;
        std::vector<Face> faces;
        std::vector<Triangle> triangles;
    };

    /// The one that all colliders of a mesh share, as the mesh is now. Empty without a mesh.
    static std::shared_ptr<const CollisionMesh> Of(const std::shared_ptr<Mesh>& mesh);

    /// Three indices a triangle.
    CollisionMesh(const std::vector<Vector3>& vertices, const std::vector<uint32_t>& indices);

    const Bounds& GetBounds() const { return _bounds; }

    void Cast(const CastRay& ray, CastHit& nearest) const;
    /// Visits the triangles whose boxes touch this one.
    void VisitNear(const Bounds& space, const std::function<void(const Triangle&, int index)>& visitor) const;

    /// Made at first use. It has at most `MostCorners` corners: those that reach out farthest.
    const Hull& GetHull() const;
    static constexpr int MostCorners = 64;

  private:
    struct Node {
        Vector3 min;
        /// Its first triangle; without triangles its second child: the first one is the next node.
        uint32_t first;
        Vector3 max;
        uint32_t count;
    };
    struct Builder;

    Bounds _bounds;
    std::vector<Triangle> _triangles;
    std::vector<Node> _nodes;
    mutable std::unique_ptr<const Hull> _hull;
};

}  // namespace Engine

#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/physics/ColliderShape.h"

namespace Engine {

class Mesh;

/// The triangles of a mesh for colliders, in the mesh's own space. They are stored in a tree of boxes, so
/// that a cast tests only a few of them. Colliders with the same mesh share one instance.
class CollisionMesh {
  public:
    struct Triangle {
        Vector3 a, b, c;
    };
    struct Face {
        PreciseVector normal;  // outwards, length 1
        double distance;       // Dot(normal, p) + distance is 0 on the face
    };
    /// The convex hull around a mesh.
    struct Hull {
        std::vector<Vector3> corners;
        std::vector<Face> faces;
        std::vector<Triangle> triangles;
    };

    /// Returns the instance shared by all colliders of a mesh, for its current content. Empty if the mesh is
    /// null.
    static std::shared_ptr<const CollisionMesh> Of(const std::shared_ptr<Mesh>& mesh);

    /// Takes three indices per triangle.
    CollisionMesh(const std::vector<Vector3>& vertices, const std::vector<uint32_t>& indices);

    const Bounds& GetBounds() const { return _bounds; }

    void Cast(const CastRay& ray, CastHit& nearest) const;
    /// Visits the triangles whose boxes touch `space`.
    void VisitNear(const Bounds& space, const std::function<void(const Triangle&, int index)>& visitor) const;

    /// Created when first used. It has at most `MaxCorners` corners: the outermost ones.
    const Hull& GetHull() const;
    static constexpr int MaxCorners = 64;

  private:
    struct Node {
        Vector3 min;
        /// The index of its first triangle or, without triangles, of its second child. The first child is the
        /// next node.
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

#pragma once

#include <vector>

#include "engine/physics/Collider.h"

namespace Engine {

class CollisionMesh;

/// The surface of a mesh, for levels, or the convex hull around it, for things that bodies carry.
///
/// The surface is met from its front only: the side from which the corners of its triangles run clockwise.
/// It cannot be part of a moving body; the hull can.
class MeshCollider : public Collider {
    REFLECTED(MeshCollider, Collider)

  public:
    bool IsConvex() const { return _isConvex; }
    void SetConvex(bool isConvex);

    /// Three indices a triangle. IndexOutOfRangeError when one names no vertex.
    void SetTriangles(std::vector<Vector3> vertices, std::vector<uint32_t> indices);

  protected:
    std::unique_ptr<ColliderShape> MakeShape() const override;

  private:
    bool _isConvex = false;
    std::shared_ptr<const CollisionMesh> _collisionMesh;
};

}  // namespace Engine

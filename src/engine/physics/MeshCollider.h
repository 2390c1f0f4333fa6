#pragma once

#include "engine/physics/Collider.h"

namespace Engine {

class Mesh;

/// The surface of a mesh, for levels, or the convex hull around it, for things that bodies carry.
///
/// The surface is met from its front only: the side from which the corners of its triangles run clockwise.
/// It cannot be part of a moving body; the hull can.
class MeshCollider : public Collider {
    REFLECTED(MeshCollider, Collider)

  public:
    bool IsConvex() const { return _isConvex; }
    void SetConvex(bool isConvex);

    /// Without one it takes what the MeshFilter on its object shows at the time when it is first needed. A
    /// mesh that is rewritten later has to be set again.
    const AssetRef<Mesh>& GetMesh() const { return _mesh; }
    void SetMesh(AssetRef<Mesh> mesh);

  protected:
    std::unique_ptr<ColliderShape> MakeShape() const override;

  private:
    bool _isConvex = false;
    AssetRef<Mesh> _mesh;
};

}  // namespace Engine

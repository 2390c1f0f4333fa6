#pragma once

#include "engine/physics/Collider.h"

namespace Engine {

class Mesh;

/// The surface of a mesh, for levels, or its convex hull, for parts of bodies.
///
/// The surface is only hit from its front: the side from which the corners of its triangles are clockwise. A
/// body with such a surface has to be kinematic.
class MeshCollider : public Collider {
    REFLECTED(MeshCollider, Collider)

  public:
    bool IsConvex() const { return _isConvex; }
    void SetConvex(bool isConvex);

    /// If null, it uses the mesh that the MeshFilter on its object has when the collider is first needed. A
    /// mesh that changes later has to be set again.
    const AssetRef<Mesh>& GetMesh() const { return _mesh; }
    void SetMesh(AssetRef<Mesh> mesh);

  protected:
    std::unique_ptr<ColliderShape> MakeShape() const override;

  private:
    bool _isConvex = false;
    AssetRef<Mesh> _mesh;
};

}  // namespace Engine

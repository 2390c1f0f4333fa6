#pragma once

#include <BulletCollision/CollisionShapes/btConcaveShape.h>

#include "engine/physics/CollisionMesh.h"

class btManifoldPoint;
struct btCollisionObjectWrapper;

namespace Engine {

/// The surface of a mesh for the physics library, which asks for the triangles near a body. Only .cpp files
/// include this.
class SurfaceBody : public btConcaveShape {
  public:
    SurfaceBody(std::shared_ptr<const CollisionMesh> mesh, const Vector3& scale);

    /// The library pushes bodies out of a triangle on either side. A body that has sunk in by more than half
    /// would be pushed out behind a floor and stay there: this sends it back to the front.
    static bool KeepInFront(btManifoldPoint& contact, const btCollisionObjectWrapper* first, int firstPart,
                            int firstIndex, const btCollisionObjectWrapper* second, int secondPart,
                            int secondIndex);

    void processAllTriangles(btTriangleCallback* callback, const btVector3& min,
                             const btVector3& max) const override;
    void getAabb(const btTransform& transform, btVector3& min, btVector3& max) const override;

    const char* getName() const override { return "Surface"; }
    void setLocalScaling(const btVector3&) override {}
    const btVector3& getLocalScaling() const override;
    void calculateLocalInertia(btScalar, btVector3& inertia) const override { inertia.setZero(); }

  private:
    const std::shared_ptr<const CollisionMesh> _mesh;
    const Vector3 _scale;
};

}  // namespace Engine

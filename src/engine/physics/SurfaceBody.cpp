#include "engine/physics/SurfaceBody.h"

#include <BulletCollision/CollisionDispatch/btCollisionObject.h>
#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionShapes/btConcaveShape.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btManifoldPoint.h>

#include "engine/physics/BodyState.h"
#include "engine/physics/BulletMath.h"

namespace Engine {

namespace {

class SurfaceBody : public btConcaveShape {
  public:
    SurfaceBody(std::shared_ptr<const CollisionMesh> mesh, const Vector3& scale)
        : _mesh(std::move(mesh)), _scale(scale) {
        m_shapeType = FAST_CONCAVE_MESH_PROXYTYPE;  // the custom type is used for distance fields
    }

    void processAllTriangles(btTriangleCallback* callback, const btVector3& min,
                             const btVector3& max) const override {
        const Vector3 a{min.x() / _scale.x, min.y() / _scale.y, min.z() / _scale.z};
        const Vector3 b{max.x() / _scale.x, max.y() / _scale.y, max.z() / _scale.z};
        // Mirroring swaps the front and back of a mesh.
        const bool isMirrored = _scale.x * _scale.y * _scale.z < 0;
        _mesh->VisitNear(Bounds{a, {}}.Including(b), [&](const CollisionMesh::Triangle& triangle, int index) {
            btVector3 corners[3] = {ToBullet(Vector3::Scale(triangle.a, _scale)),
                                    ToBullet(Vector3::Scale(triangle.b, _scale)),
                                    ToBullet(Vector3::Scale(triangle.c, _scale))};
            if (isMirrored) std::swap(corners[1], corners[2]);
            callback->processTriangle(corners, 0, index);
        });
    }

    void getAabb(const btTransform& transform, btVector3& min, btVector3& max) const override {
        const Bounds& bounds = _mesh->GetBounds();
        const btVector3 a = ToBullet(Vector3::Scale(bounds.Min(), _scale));
        const btVector3 b = ToBullet(Vector3::Scale(bounds.Max(), _scale));
        btVector3 low = a, high = a;
        low.setMin(b);
        high.setMax(b);
        btTransformAabb(low, high, getMargin(), transform, min, max);
    }

    const char* getName() const override { return "Surface"; }
    void setLocalScaling(const btVector3&) override {}
    const btVector3& getLocalScaling() const override {
        static const btVector3 one(1, 1, 1);
        return one;
    }
    void calculateLocalInertia(btScalar, btVector3& inertia) const override { inertia.setZero(); }

  private:
    const std::shared_ptr<const CollisionMesh> _mesh;
    const Vector3 _scale;
};

}  // namespace

std::shared_ptr<btCollisionShape> MakeSurfaceBody(std::shared_ptr<const CollisionMesh> mesh,
                                                  const Vector3& scale) {
    return std::make_shared<SurfaceBody>(std::move(mesh), scale);
}

bool KeepInFront(btManifoldPoint& contact, const btCollisionObjectWrapper* first, int, int,
                 const btCollisionObjectWrapper* second, int, int) {
    const auto isTriangle = [](const btCollisionObjectWrapper* object) {
        return object->getCollisionShape()->getShapeType() == TRIANGLE_SHAPE_PROXYTYPE;
    };
    const bool isFirst = isTriangle(first);
    const btCollisionObjectWrapper& surface = isFirst ? *first : *second;
    const btCollisionObjectWrapper& body = isFirst ? *second : *first;
    if (!isTriangle(&surface) || !body.getCollisionShape()->isConvex()) return false;

    const auto& triangle = static_cast<const btTriangleShape&>(*surface.getCollisionShape());
    btVector3 normal;
    triangle.calcNormal(normal);
    normal = surface.getWorldTransform().getBasis() * normal;
    const btVector3 towardsBody = isFirst ? -contact.m_normalWorldOnB : contact.m_normalWorldOnB;
    if (towardsBody.dot(normal) >= 0) return false;

    const btVector3 corner = surface.getWorldTransform() * triangle.getVertexPtr(0);
    const btTransform& pose = body.getWorldTransform();
    const auto farthest = [&](const btVector3& direction) {
        const auto& shape = static_cast<const btConvexShape&>(*body.getCollisionShape());
        return pose * shape.localGetSupportingVertex(direction * pose.getBasis());
    };
    // The centre of a continuous body stays on its side of every surface (see BodyState::StopAtWalls). It is
    // unknown where other bodies came from: they count as in front as long as any part of them is.
    const btCollisionObject& whole = *body.getCollisionObject();
    const RigidBody* const owner = static_cast<const Participant*>(whole.getUserPointer())->body;
    const btVector3 front =
        owner && owner->IsContinuous() ? whole.getWorldTransform().getOrigin() : farthest(normal);
    if ((front - corner).dot(normal) <= 0) {  // it came from behind: ignore the surface
        contact.setDistance(BT_LARGE_FLOAT);
        return true;
    }
    const btVector3 deepest = farthest(-normal);
    const btScalar distance = (deepest - corner).dot(normal);
    const btVector3 onSurface = deepest - normal * distance;
    contact.m_normalWorldOnB = isFirst ? -normal : normal;
    contact.m_positionWorldOnA = isFirst ? onSurface : deepest;
    contact.m_positionWorldOnB = isFirst ? deepest : onSurface;
    contact.m_localPointA =
        first->getCollisionObject()->getWorldTransform().invXform(contact.m_positionWorldOnA);
    contact.m_localPointB =
        second->getCollisionObject()->getWorldTransform().invXform(contact.m_positionWorldOnB);
    contact.setDistance(distance);
    return true;
}

}  // namespace Engine

#include "engine/physics/MeshCollider.h"

#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/CollisionShapes/btEmptyShape.h>

#include "engine/drawing/MeshFilter.h"
#include "engine/physics/BulletMath.h"
#include "engine/physics/CollisionMesh.h"
#include "engine/physics/SurfaceBody.h"

namespace Engine {

FIELDS(MeshCollider, _isConvex, _mesh)

namespace {

/// Base class of a mesh's surface and hull. Transforms casts to the mesh's own space.
class MeshShape : public ColliderShape {
  public:
    explicit MeshShape(std::shared_ptr<const CollisionMesh> mesh) : _mesh(std::move(mesh)) {}

    Bounds UpdatePose(const Vector3& position, const Quaternion& rotation, const Vector3& scale) override {
        _frame = PreciseFrame(position, rotation);
        _scale = scale;
        return _mesh->GetBounds().TransformedBy(Matrix4::Transform(position, rotation, scale));
    }

    void Cast(const CastRay& ray, CastHit& nearest) const override {
        if (_scale.x == 0 || _scale.y == 0 || _scale.z == 0) return;
        const CastRay localRay(Unscaled(_frame.PointToLocal(ray.start)),
                               Unscaled(_frame.DirectionToLocal(ray.direction)));
        CastHit hit{nearest.distance, {}};
        CastLocally(localRay, hit);
        if (hit.distance < nearest.distance)
            nearest = {hit.distance, _frame.DirectionToWorld(Unscaled(hit.normal))};
    }

  protected:
    virtual void CastLocally(const CastRay& ray, CastHit& nearest) const = 0;

    void AddObstacle(const CollisionMesh::Triangle& triangle, Obstacles& obstacles) const {
        const Vector3 a = ToWorld(triangle.a), b = ToWorld(triangle.b), c = ToWorld(triangle.c);
        // Keep the front of a mirrored mesh.
        const bool isMirrored = _scale.x * _scale.y * _scale.z < 0;
        obstacles.AddTriangle(a, isMirrored ? c : b, isMirrored ? b : c);
    }
    Vector3 ToWorld(const Vector3& point) const {
        return _frame.PointToWorld(Vector3::Scale(point, _scale)).Rounded();
    }
    PreciseVector Unscaled(const PreciseVector& v) const {
        return {v.x / double(_scale.x), v.y / double(_scale.y), v.z / double(_scale.z)};
    }

    const std::shared_ptr<const CollisionMesh> _mesh;
    PreciseFrame _frame;
    Vector3 _scale;
};

class SurfaceShape : public MeshShape {
  public:
    using MeshShape::MeshShape;

    void AddObstacles(const Bounds& space, Obstacles& obstacles) const override {
        // The box around `space`, in the mesh's own coordinates.
        const auto toLocal = [&](float x, float y, float z) {
            return Unscaled(_frame.PointToLocal(space.center + Vector3::Scale(space.extents, {x, y, z})))
                .Rounded();
        };
        Bounds local{toLocal(-1, -1, -1), {}};
        for (int i = 1; i < 8; i++) {
            local = local.Including(toLocal(i & 1 ? 1.f : -1.f, i & 2 ? 1.f : -1.f, i & 4 ? 1.f : -1.f));
        }
        _mesh->VisitNear(
            local, [&](const CollisionMesh::Triangle& triangle, int) { AddObstacle(triangle, obstacles); });
    }
    BodyPart MakeBodyPart() const override { return {MakeSurfaceBody(_mesh, _scale), {}, 0}; }

  protected:
    void CastLocally(const CastRay& ray, CastHit& nearest) const override { _mesh->Cast(ray, nearest); }
};

class HullShape : public MeshShape {
  public:
    using MeshShape::MeshShape;

    void AddObstacles(const Bounds&, Obstacles& obstacles) const override {
        for (const auto& triangle : _mesh->GetHull().triangles) AddObstacle(triangle, obstacles);
    }
    BodyPart MakeBodyPart() const override {
        const auto& hull = _mesh->GetHull();
        if (hull.corners.empty()) return {std::make_shared<btEmptyShape>(), {}, 0};
        const Vector3 center = Vector3::Scale(_mesh->GetBounds().center, _scale);
        const auto shape = std::make_shared<btConvexHullShape>();
        for (const Vector3& corner : hull.corners) {
            shape->addPoint(ToBullet(Vector3::Scale(corner, _scale) - center), false);
        }
        // The library rounds hulls by a margin outside their corners.
        shape->setMargin(0.005f);
        shape->recalcLocalAabb();
        const Vector3 size = Vector3::Scale(_mesh->GetBounds().Size(), _scale);
        return {shape, center, std::abs(size.x * size.y * size.z)};
    }

  protected:
    void CastLocally(const CastRay& ray, CastHit& nearest) const override {
        double enter = -1, leave = nearest.distance;
        const CollisionMesh::Face* face = nullptr;
        bool isInside = true;
        for (const auto& side : _mesh->GetHull().faces) {
            const double height = PreciseVector::Dot(side.normal, ray.start) + side.distance;
            const double speed = PreciseVector::Dot(side.normal, ray.direction);
            isInside = isInside && height <= Skin;
            if (std::abs(speed) < 1e-15) {
                if (height > 0) return;
            } else if (speed > 0) {
                leave = std::min(leave, -height / speed);
            } else if (-height / speed > enter) {
                enter = -height / speed;
                face = &side;
            }
        }
        if (isInside || !face || enter < 0 || enter > leave || enter >= nearest.distance) return;
        nearest = {enter, face->normal};
    }
};

}  // namespace

std::unique_ptr<ColliderShape> MeshCollider::MakeShape() const {
    AssetRef<Mesh> mesh = _mesh;
    if (!mesh) {
        if (const Ref<MeshFilter> filter = GetComponent<MeshFilter>()) mesh = filter->GetMesh();
    }
    const auto triangles = CollisionMesh::Of(mesh.Shared());
    if (_isConvex) return std::make_unique<HullShape>(triangles);
    return std::make_unique<SurfaceShape>(triangles);
}

void MeshCollider::SetConvex(bool isConvex) {
    _isConvex = isConvex;
    MarkChanged();
}

void MeshCollider::SetMesh(AssetRef<Mesh> mesh) {
    _mesh = std::move(mesh);
    MarkChanged();
}

}  // namespace Engine

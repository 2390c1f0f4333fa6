#include "engine/physics/BoxCollider.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>

#include "engine/drawing/MeshFilter.h"
#include "engine/physics/ColliderShape.h"

namespace Engine {

FIELDS(BoxCollider, _center, _size)

namespace {

class BoxShape : public ColliderShape {
  public:
    BoxShape(const Vector3& center, const Vector3& size) : _center(center), _size(size) {}

    Bounds UpdatePose(const Vector3& position, const Quaternion& rotation, const Vector3& scale) override {
        _frame = PreciseFrame(position, rotation);
        _frame.origin = _frame.PointToWorld(Vector3::Scale(_center, scale));
        _scale = scale;
        const Vector3 half = HalfSize();
        _half = half;
        const auto reach = [&](double x, double y, double z) {
            return float(std::abs(x) * _half.x + std::abs(y) * _half.y + std::abs(z) * _half.z);
        };
        const PreciseVector* const axes = _frame.axes;
        return {_frame.origin.Rounded(),
                {reach(axes[0].x, axes[1].x, axes[2].x), reach(axes[0].y, axes[1].y, axes[2].y),
                 reach(axes[0].z, axes[1].z, axes[2].z)}};
    }

    void Cast(const CastRay& ray, CastHit& nearest) const override {
        const PreciseVector start = _frame.PointToLocal(ray.start);
        const PreciseVector direction = _frame.DirectionToLocal(ray.direction);
        double enter = -1, leave = nearest.distance;
        int face = -1;
        bool isInside = true;
        for (int axis = 0; axis < 3; axis++) {
            const double half = _half[axis], from = start[axis], speed = direction[axis];
            isInside = isInside && std::abs(from) <= half + Skin;
            if (std::abs(speed) < 1e-15) {
                if (std::abs(from) > half) return;
                continue;
            }
            const double in = ((speed > 0 ? -half : half) - from) / speed;
            const double out = ((speed > 0 ? half : -half) - from) / speed;
            if (in > enter) {
                enter = in;
                face = axis;
            }
            leave = std::min(leave, out);
        }
        if (isInside || face < 0 || enter < 0 || enter > leave || enter >= nearest.distance) return;
        nearest = {enter, _frame.axes[face] * (direction[face] > 0 ? -1 : 1)};
    }

    void AddObstacles(const Bounds&, Obstacles& obstacles) const override {
        // Bits 0, 1 and 2 of i select the low or high end of x, y and z.
        Vector3 corners[8];
        for (int i = 0; i < 8; i++) {
            corners[i] = _frame
                             .PointToWorld({i & 1 ? _half.x : -_half.x, i & 2 ? _half.y : -_half.y,
                                            i & 4 ? _half.z : -_half.z})
                             .Rounded();
        }
        static constexpr int Faces[6][4] = {{0, 4, 6, 2}, {1, 3, 7, 5}, {0, 1, 5, 4},
                                            {2, 6, 7, 3}, {0, 2, 3, 1}, {4, 5, 7, 6}};
        for (const auto& face : Faces) {
            obstacles.AddTriangle(corners[face[0]], corners[face[1]], corners[face[2]]);
            obstacles.AddTriangle(corners[face[0]], corners[face[2]], corners[face[3]]);
        }
    }

    BodyPart MakeBodyPart() const override {
        const Vector3 half = HalfSize();
        return {std::make_shared<btBoxShape>(btVector3(half.x, half.y, half.z)),
                Vector3::Scale(_center, _scale), half.x * half.y * half.z * 8};
    }

  private:
    Vector3 HalfSize() const {
        const Vector3 size = Vector3::Scale(_size, _scale);
        return Vector3{std::abs(size.x), std::abs(size.y), std::abs(size.z)} / 2;
    }

    const Vector3 _center;
    const Vector3 _size;
    Vector3 _scale;
    PreciseFrame _frame;  // of its centre in the world
    PreciseVector _half;
};

}  // namespace

Bounds BoxCollider::Box() const {
    if (_size != Vector3()) return Bounds::FromSize(_center, _size);
    const Ref<MeshFilter> filter = GetComponent<MeshFilter>();
    if (filter && filter->GetMesh()) return filter->GetMesh()->GetBounds();
    return Bounds::FromSize(_center, {1, 1, 1});
}

std::unique_ptr<ColliderShape> BoxCollider::MakeShape() const {
    const Bounds box = Box();
    return std::make_unique<BoxShape>(box.center, box.Size());
}

void BoxCollider::SetCenter(const Vector3& center) {
    _size = Size();
    _center = center;
    MarkChanged();
}
void BoxCollider::SetSize(const Vector3& size) {
    _center = Center();
    _size = size;
    MarkChanged();
}

}  // namespace Engine

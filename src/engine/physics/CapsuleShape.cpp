#include "engine/physics/CapsuleShape.h"

#include <BulletCollision/CollisionShapes/btCapsuleShape.h>

namespace Engine {
namespace {

float Along(const Vector3& v, int axis) {
    return axis == 0 ? v.x : axis == 1 ? v.y : v.z;
}

struct Size {
    float radius;
    float core;  // half the length of its straight part
};
Size SizeOf(float radius, float height, int direction, const Vector3& scale) {
    const float across =
        std::max(std::abs(Along(scale, (direction + 1) % 3)), std::abs(Along(scale, (direction + 2) % 3)));
    const float scaled = std::abs(radius) * across;
    return {scaled, std::max(std::abs(height * Along(scale, direction)) / 2 - scaled, 0.f)};
}

}  // namespace

CapsuleShape::CapsuleShape(const Vector3& center, float radius, float height, int direction,
                           bool staysUpright)
    : _center(center), _radius(radius), _height(height), _direction(direction), _staysUpright(staysUpright) {}

Bounds CapsuleShape::UpdatePose(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    const PreciseFrame frame(position, rotation);
    const Size size = SizeOf(_radius, _height, _direction, scale);
    const PreciseVector center = frame.PointToWorld(Vector3::Scale(_center, scale));
    const PreciseVector half =
        (_staysUpright ? PreciseVector(0, 1, 0) : frame.axes[_direction]) * double(size.core);
    _a = center - half;
    _b = center + half;
    _worldRadius = double(size.radius);
    _scale = scale;

    const Vector3 radius = Vector3::One * size.radius;
    return Bounds{_a.Rounded(), radius}.Including(Bounds{_b.Rounded(), radius});
}

void CapsuleShape::Cast(const CastRay& ray, CastHit& nearest) const {
    using P = PreciseVector;
    const P core = _b - _a, fromA = ray.start - _a, fromB = ray.start - _b;
    const double length2 = P::Dot(core, core), radius2 = _worldRadius * _worldRadius;
    const double startAlong = P::Dot(core, fromA);

    // Ignore the capsule if the start is inside, as measured from the nearest point of the core.
    const double share = length2 > 0 ? std::clamp(startAlong / length2, 0.0, 1.0) : 0;
    if ((fromA - core * share).Length() <= _worldRadius + Skin) return;

    // Test the infinite cylinder first. If it is hit beyond an end, the sphere there counts.
    const double speedAlong = P::Dot(core, ray.direction);
    const double a = length2 - speedAlong * speedAlong;
    double along = speedAlong > 0 ? -1 : length2 + 1;  // parallel to the core: only an end can be hit
    if (a > 1e-12 * length2) {
        const double b = length2 * P::Dot(fromA, ray.direction) - startAlong * speedAlong;
        const double c = length2 * P::Dot(fromA, fromA) - startAlong * startAlong - radius2 * length2;
        const double root = b * b - a * c;
        if (root < 0) return;
        const double distance = (-b - std::sqrt(root)) / a;
        along = startAlong + distance * speedAlong;
        if (along > 0 && along < length2) {
            if (distance < 0 || distance >= nearest.distance) return;
            nearest = {distance, fromA + ray.direction * distance - core * (along / length2)};
            return;
        }
    }
    const P& fromEnd = along <= 0 ? fromA : fromB;
    const double b = P::Dot(fromEnd, ray.direction);
    const double root = b * b - P::Dot(fromEnd, fromEnd) + radius2;
    if (root < 0) return;
    const double distance = -b - std::sqrt(root);
    if (distance < 0 || distance >= nearest.distance) return;
    nearest = {distance, fromEnd + ray.direction * distance};
}

void CapsuleShape::AddObstacles(const Bounds&, Obstacles& obstacles) const {
    obstacles.AddCapsule(_a.Rounded(), _b.Rounded(), float(_worldRadius));
}

ColliderShape::BodyPart CapsuleShape::MakeBodyPart() const {
    const Size size = SizeOf(_radius, _height, _direction, _scale);
    std::shared_ptr<btCollisionShape> shape;
    if (_direction == 0) shape = std::make_shared<btCapsuleShapeX>(size.radius, size.core * 2);
    if (_direction == 1) shape = std::make_shared<btCapsuleShape>(size.radius, size.core * 2);
    if (_direction == 2) shape = std::make_shared<btCapsuleShapeZ>(size.radius, size.core * 2);
    const float area = Pi * size.radius * size.radius;
    return {shape, Vector3::Scale(_center, _scale), area * (size.core * 2 + size.radius * 4 / 3)};
}

}  // namespace Engine

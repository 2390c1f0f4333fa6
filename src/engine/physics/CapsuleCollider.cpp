#include "engine/physics/CapsuleCollider.h"

#include "engine/physics/CapsuleShape.h"

namespace Engine {

FIELDS(CapsuleCollider, _center, _radius, _height, _direction)

std::unique_ptr<ColliderShape> CapsuleCollider::MakeShape() const {
    if (_direction < 0 || _direction > 2) {
        throw OutOfRangeError("the capsule of '" + Name() + "' has the axis " + std::to_string(_direction) +
                              ", which is not 0, 1 or 2");
    }
    return std::make_unique<CapsuleShape>(_center, _radius, _height, _direction);
}

void CapsuleCollider::SetCenter(const Vector3& center) {
    _center = center;
    MarkChanged();
}
void CapsuleCollider::SetRadius(float radius) {
    _radius = radius;
    MarkChanged();
}
void CapsuleCollider::SetHeight(float height) {
    _height = height;
    MarkChanged();
}
void CapsuleCollider::SetDirection(int axis) {
    if (axis < 0 || axis > 2)
        throw OutOfRangeError("a capsule's axis is 0, 1 or 2, not " + std::to_string(axis));
    _direction = axis;
    MarkChanged();
}

}  // namespace Engine

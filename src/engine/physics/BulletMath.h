#pragma once

// For .cpp files that talk to the physics library. Its numbers mean the same as ours, its axes too.

#include <LinearMath/btTransform.h>

#include "engine/scene/Transform.h"

namespace Engine {

inline btVector3 ToBullet(const Vector3& v) {
    return {v.x, v.y, v.z};
}
inline btQuaternion ToBullet(const Quaternion& q) {
    return {q.x, q.y, q.z, q.w};
}
inline Vector3 FromBullet(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}
inline Quaternion FromBullet(const btQuaternion& q) {
    return {q.x(), q.y(), q.z(), q.w()};
}

/// The place of what has its middle at `center`, as its object sees it without scale.
inline btTransform PlaceOf(const Transform& object, const Vector3& center) {
    const Quaternion rotation = object.Rotation();
    return btTransform(ToBullet(rotation), ToBullet(object.Position() + rotation * center));
}

}  // namespace Engine

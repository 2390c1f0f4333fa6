#include "engine/physics/BulletMath.h"

#include <LinearMath/btTransform.h>

namespace Engine {

btVector3 ToBullet(const Vector3& v) {
    return {v.x, v.y, v.z};
}
btQuaternion ToBullet(const Quaternion& q) {
    return {q.x, q.y, q.z, q.w};
}
Vector3 FromBullet(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}
Quaternion FromBullet(const btQuaternion& q) {
    return {q.x(), q.y(), q.z(), q.w()};
}

btTransform WorldPoseOf(const Transform& object, const Vector3& center) {
    const Quaternion rotation = object.Rotation();
    return btTransform(ToBullet(rotation), ToBullet(object.Position() + rotation * center));
}

}  // namespace Engine

#pragma once

#include "engine/scene/Transform.h"

class btQuaternion;
class btTransform;
class btVector3;

namespace Engine {

// The physics library's numbers mean the same as ours, and its axes too.
btVector3 ToBullet(const Vector3& v);
btQuaternion ToBullet(const Quaternion& q);
Vector3 FromBullet(const btVector3& v);
Quaternion FromBullet(const btQuaternion& q);

/// The place of what has its middle at `center`, as its object sees it without scale.
btTransform PlaceOf(const Transform& object, const Vector3& center);

}  // namespace Engine

#pragma once

#include "engine/scene/Transform.h"

class btQuaternion;
class btTransform;
class btVector3;

namespace Engine {

// The physics library uses the same units and axes as the engine.
btVector3 ToBullet(const Vector3& v);
btQuaternion ToBullet(const Quaternion& q);
Vector3 FromBullet(const btVector3& v);
Quaternion FromBullet(const btQuaternion& q);

/// Returns the world pose of something whose centre is at `center` in the unscaled space of its object.
btTransform WorldPoseOf(const Transform& object, const Vector3& center);

}  // namespace Engine

#pragma once

#include "engine/physics/ColliderShape.h"

namespace Engine {

class CapsuleShape : public ColliderShape {
  public:
    /// `direction` is the axis 0, 1 or 2 of its object. With `staysUpright`, it is upright for casts and
    /// walking characters even if the object is tilted.
    CapsuleShape(const Vector3& center, float radius, float height, int direction, bool staysUpright = false);

    Bounds UpdatePose(const Vector3& position, const Quaternion& rotation, const Vector3& scale) override;
    void Cast(const CastRay& ray, CastHit& nearest) const override;
    void AddObstacles(const Bounds& space, Obstacles& obstacles) const override;
    BodyPart MakeBodyPart() const override;

  private:
    const Vector3 _center;
    const float _radius;
    const float _height;
    const int _direction;
    const bool _staysUpright;

    // In the world: the ends of its core, and the distance from there to the surface.
    PreciseVector _a, _b;
    double _worldRadius = 0;
    Vector3 _scale;
};

}  // namespace Engine

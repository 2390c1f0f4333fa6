#pragma once

#include "engine/physics/Collider.h"

namespace Engine {

/// A cylinder with round ends, along one axis of its object.
class CapsuleCollider : public Collider {
    REFLECTED(CapsuleCollider, Collider)

  public:
    const Vector3& Center() const { return _center; }
    void SetCenter(const Vector3& center);
    float Radius() const { return _radius; }
    void SetRadius(float radius);
    /// From end to end. If the height is below twice the radius, the shape is a sphere.
    float Height() const { return _height; }
    void SetHeight(float height);
    /// The axis: 0 is x, 1 is y, 2 is z.
    int Direction() const { return _direction; }
    void SetDirection(int axis);

  protected:
    std::unique_ptr<ColliderShape> MakeShape() const override;

  private:
    Vector3 _center;
    float _radius = 0.5f;
    float _height = 1;
    int _direction = 1;
};

}  // namespace Engine

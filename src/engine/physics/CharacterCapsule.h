#pragma once

#include "engine/physics/Collider.h"

namespace Engine {

/// The body of a walking character: an upright capsule that slides along walls and climbs steps and slopes.
/// It moves only when told to; gravity is part of what it is told. To place it without a sweep, set the
/// position of its object. For casts it is a collider like others.
class CharacterCapsule : public Collider {
    REFLECTED(CharacterCapsule, Collider)

  public:
    // --- Its size, in metres ---

    const Vector3& Center() const { return _center; }
    void SetCenter(const Vector3& center);
    float Radius() const { return _radius; }
    void SetRadius(float radius);
    float Height() const { return _height; }
    void SetHeight(float height);

    // --- What it climbs ---

    /// In degrees; steeper ground is a wall.
    float SlopeLimit() const { return _slopeLimit; }
    void SetSlopeLimit(float degrees) { _slopeLimit = degrees; }
    /// The highest edge that it walks up, in metres.
    float StepHeight() const { return _stepHeight; }
    void SetStepHeight(float height) { _stepHeight = height; }

    // --- Walking ---

    /// Goes as far along the way as the colliders allow that its layer meets. It can leave one in which it
    /// starts.
    void Move(const Vector3& way);
    /// The last move touched ground below.
    bool IsGrounded() const { return _isGrounded; }
    /// What the last move really covered, in metres per second.
    const Vector3& Velocity() const { return _velocity; }

  protected:
    std::unique_ptr<ColliderShape> MakeShape() const override;

  private:
    Vector3 _center;
    float _radius = 0.5f;
    float _height = 2;
    float _slopeLimit = 45;
    float _stepHeight = 0.3f;

    bool _isGrounded = false;
    Vector3 _velocity;
};

}  // namespace Engine

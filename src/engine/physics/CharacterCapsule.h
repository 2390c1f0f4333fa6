#pragma once

#include "engine/physics/Collider.h"

namespace Engine {

/// The body of a walking character: an upright capsule that slides along walls and climbs steps and slopes.
/// It does not fall by itself: include gravity in the movement passed to Move. To place it without
/// collisions, set the position of its object. Casts hit it like any other collider.
class CharacterCapsule : public Collider {
    REFLECTED(CharacterCapsule, Collider)

  public:
    // --- Shape, in metres ---

    const Vector3& Center() const { return _center; }
    void SetCenter(const Vector3& center);
    float Radius() const { return _radius; }
    void SetRadius(float radius);
    float Height() const { return _height; }
    void SetHeight(float height);

    // --- Climbing ---

    /// In degrees. Steeper ground acts as a wall.
    float SlopeLimit() const { return _slopeLimit; }
    void SetSlopeLimit(float degrees) { _slopeLimit = degrees; }
    /// The highest step that it climbs, in metres.
    float StepHeight() const { return _stepHeight; }
    void SetStepHeight(float height) { _stepHeight = height; }

    // --- Walking ---

    /// Moves by `movement`. Colliders stop it if their layers collide with its own. It can leave a collider
    /// in which it starts.
    void Move(const Vector3& movement);
    /// Whether the last move ended on the ground. Always false after an upward movement.
    bool IsGrounded() const { return _isGrounded; }
    /// The actual velocity of the last move, in metres per second.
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

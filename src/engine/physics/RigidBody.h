#pragma once

#include <memory>
#include <optional>

#include "engine/scene/Transform.h"

namespace Engine {

struct BodyState;

/// Lets physics move its object: it falls, is pushed, and collides with colliders whose layers collide with
/// its own. The colliders on the same object form its shape.
class RigidBody : public Component {
    REFLECTED(RigidBody, Component)

  public:
    RigidBody();
    ~RigidBody() override;

    // --- Properties ---

    /// In kilograms. 0 is valid for kinematic bodies.
    float Mass() const { return _mass; }
    void SetMass(float mass);
    /// The rate at which speed is lost, per second.
    float Drag() const { return _drag; }
    void SetDrag(float drag);
    float AngularDrag() const { return _angularDrag; }
    void SetAngularDrag(float drag);
    /// How hard it is to turn about its own axes. If zero, forces and collisions do not turn it. By default,
    /// it is computed from the mass and the colliders.
    Vector3 InertiaTensor() const;
    void SetInertiaTensor(const Vector3& inertia);

    // --- Behaviour ---

    bool UsesGravity() const { return _usesGravity; }
    void SetUsesGravity(bool usesGravity);
    /// Whether it goes where its object is put, and nothing can push it.
    bool IsKinematic() const { return _isKinematic; }
    void SetKinematic(bool isKinematic);
    /// If false, it touches nothing.
    bool DetectsCollisions() const { return _detectsCollisions; }
    void SetDetectsCollisions(bool detects);
    /// For thin or fast bodies that could otherwise pass through walls and floors between two steps. Walls
    /// and floors stop the centre of a continuous body.
    bool IsContinuous() const { return _isContinuous; }
    void SetContinuous(bool isContinuous);

    // --- Motion ---
    // The velocities of a kinematic body take effect once it is no longer kinematic. Disabling a body resets
    // them.

    /// In metres per second.
    const Vector3& Velocity() const { return _velocity; }
    void SetVelocity(const Vector3& velocity);
    /// In radians per second, about the world's axes.
    const Vector3& AngularVelocity() const { return _angularVelocity; }
    void SetAngularVelocity(const Vector3& velocity);
    /// Rotates it, whatever its inertia.
    void TurnTo(const Quaternion& rotation);

    // --- Forces and changes of velocity, at the centre of mass ---

    /// In newtons, during the next step.
    void AddForce(const Vector3& force);
    /// In newton metres, during the next step.
    void AddTorque(const Vector3& torque);
    /// In newton seconds, immediately.
    void AddImpulse(const Vector3& impulse);
    /// In radians per second, immediately and whatever its inertia.
    void AddAngularVelocity(const Vector3& change);

  protected:
    void WhenEnabled() override;
    void WhenDisabled() override;

  private:
    friend struct BodyState;
    friend struct JointState;
    friend class BodyWorld;

    template <class T>
    void Set(T& field, const T& value);

    float _mass = 1;
    float _drag = 0;
    float _angularDrag = 0.05f;
    bool _usesGravity = true;
    bool _isKinematic = false;
    bool _detectsCollisions = true;
    bool _isContinuous = false;

    std::optional<Vector3> _inertia;
    Vector3 _velocity;
    Vector3 _angularVelocity;
    Vector3 _force;
    Vector3 _torque;
    const std::unique_ptr<BodyState> _state;
};

}  // namespace Engine

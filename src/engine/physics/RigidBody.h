#pragma once

#include <memory>
#include <optional>

#include "engine/scene/Transform.h"

namespace Engine {

struct BodyState;

/// Hands its object over to physics: it falls, is pushed, and bumps into colliders whose layers it meets.
/// Colliders on the same object are its shape.
class RigidBody : public Component {
    REFLECTED(RigidBody, Component)

  public:
    RigidBody();
    ~RigidBody() override;

    // --- What it is ---

    /// In kilograms. 0 is valid for kinematic bodies.
    float Mass() const { return _mass; }
    void SetMass(float mass);
    /// The share of speed that is lost each second, as a rate.
    float Drag() const { return _drag; }
    void SetDrag(float drag);
    float AngularDrag() const { return _angularDrag; }
    void SetAngularDrag(float drag);
    /// How hard it is to turn about its own axes. Zero: it does not turn at all. By default it follows from
    /// mass and colliders.
    Vector3 InertiaTensor() const;
    void SetInertiaTensor(const Vector3& inertia);

    // --- How it takes part ---

    bool UsesGravity() const { return _usesGravity; }
    void SetUsesGravity(bool usesGravity);
    /// It goes where its object is put, and nothing pushes it.
    bool IsKinematic() const { return _isKinematic; }
    void SetKinematic(bool isKinematic);
    /// Off: it touches nothing.
    bool DetectsCollisions() const { return _detectsCollisions; }
    void SetDetectsCollisions(bool detects);
    /// For what is thin or fast and would otherwise get through walls and floors between two steps: its
    /// middle never does.
    bool IsContinuous() const { return _isContinuous; }
    void SetContinuous(bool isContinuous);

    // --- Motion; a kinematic body keeps what is set here until it is let go, none is left when it is
    // switched
    //     off ---

    /// Metres per second.
    const Vector3& Velocity() const { return _velocity; }
    void SetVelocity(const Vector3& velocity);
    /// Radians per second about the world's axes.
    const Vector3& AngularVelocity() const { return _angularVelocity; }
    void SetAngularVelocity(const Vector3& velocity);
    /// Turns it there, whatever its inertia.
    void TurnTo(const Quaternion& rotation);

    // --- Pushes at its centre of mass ---

    /// Newtons, during the next step.
    void AddForce(const Vector3& force);
    /// Newton metres, during the next step.
    void AddTorque(const Vector3& torque);
    /// Newton seconds, at once.
    void AddImpulse(const Vector3& impulse);
    /// Radians per second, at once and whatever its inertia.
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

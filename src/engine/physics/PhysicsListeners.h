#pragma once

#include <vector>

#include "engine/physics/Collider.h"

namespace Engine {

/// Two colliders have begun to touch.
struct Contact {
    Ref<Collider> own;
    Ref<Collider> other;
    /// The velocity at which `own` ran into `other`, in metres per second.
    Vector3 relativeVelocity;
    /// The points where they touch, in world space; at least one.
    std::vector<Vector3> points;
};

// Components can implement these listeners. They are called after a physics step, on the objects of both
// colliders. The layers of the two colliders have to collide, and at least one of them needs a `RigidBody`,
// which may be kinematic.

class ContactListener {
  public:
    virtual ~ContactListener() = default;
    virtual void OnContactBegan(const Contact& contact) = 0;
};

/// For contacts in which at least one of the colliders is a trigger.
class TriggerListener {
  public:
    virtual ~TriggerListener() = default;
    virtual void OnTriggerEntered(const Ref<Collider>& other) {}
    /// Called in every step while the other collider is inside.
    virtual void OnTriggerStays(const Ref<Collider>& other) {}
    /// Called when the other collider has left, or immediately when one of the two is disabled or destroyed.
    virtual void OnTriggerLeft(const Ref<Collider>& other) {}
};

}  // namespace Engine

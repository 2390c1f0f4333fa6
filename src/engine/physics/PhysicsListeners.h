#pragma once

#include <vector>

#include "engine/physics/Collider.h"

namespace Engine {

/// Two colliders have begun to touch.
struct Contact {
    Ref<Collider> own;
    Ref<Collider> other;
    /// The speed at which the own one ran into the other, in metres per second.
    Vector3 relativeVelocity;
    /// Where they touch, in the world; at least one.
    std::vector<Vector3> points;
};

// Notices come after a step of physics, to the components on both objects that implement these. They are
// given between colliders whose layers meet, at least one of them with a `RigidBody`; a kinematic one is
// enough.

class ContactListener {
  public:
    virtual ~ContactListener() = default;
    virtual void OnContactBegan(const Contact& contact) = 0;
};

/// At least one of the two colliders is a trigger; the other may be one, too.
class TriggerListener {
  public:
    virtual ~TriggerListener() = default;
    virtual void OnTriggerEntered(const Ref<Collider>& other) {}
    /// In every step while the other one is inside.
    virtual void OnTriggerStays(const Ref<Collider>& other) {}
    /// It went out, or one of the two was switched off or destroyed.
    virtual void OnTriggerLeft(const Ref<Collider>& other) {}
};

}  // namespace Engine

#pragma once

#include <memory>
#include <vector>

#include "engine/physics/ColliderTree.h"
#include "engine/physics/RigidBody.h"

class btCollisionObject;
class btDiscreteDynamicsWorld;
class btRigidBody;

namespace Engine {

struct JointState;

/// Anything in the physics library that can touch others.
struct Participant {
    virtual ~Participant() = default;
    /// Returns the collider that a contact refers to by its index in a compound shape.
    virtual ColliderState& ColliderAt(int index) const = 0;

    int layer = 0;
    const RigidBody* body = nullptr;  // on the same object
    bool isTrigger = false;
};

/// Applies the material of a collider to the library's object.
void SetMaterial(btCollisionObject& object, const ColliderState& collider);

/// A `RigidBody` in the physics library. The component owns the values that the game sees; they are copied to
/// the library before a step and back after it.
struct BodyState final : Participant, PoseWatcher {
    explicit BodyState(RigidBody& owner) : component(owner) { body = &owner; }

    void OnPoseChanged() override { isMoved = true; }
    ColliderState& ColliderAt(int index) const override {
        return *parts[parts.size() == 1 ? 0 : size_t(index)];
    }
    bool IsFree() const { return !component._isKinematic; }

    /// Rebuilds the body from its settings and colliders. Adds it to the world unless it is kinematic and
    /// cannot touch anything.
    void Build(btDiscreteDynamicsWorld& world);
    void RemoveFromWorld(btDiscreteDynamicsWorld& world);

    /// Called before a step. Moves the body to its object and applies the forces set by the game.
    void CopyToBullet();
    /// Called after each part of a step. Keeps the centre of a continuous body from passing through a wall,
    /// however fast and thin the body is.
    void StopAtWalls();
    /// Called after the step. Moves the object to its body. Returns false if the body is asleep and the
    /// object is still in place.
    bool CopyFromBullet();

    RigidBody& component;
    Transform* transform = nullptr;  // null until it is first enabled
    std::shared_ptr<btRigidBody> rigid;
    std::shared_ptr<btCollisionShape> shape;
    std::vector<ColliderState*> parts;  // the enabled colliders, except triggers
    Vector3 center;                     // of mass, relative to the object's position, along its axes
    Vector3 inertia;
    Vector3 velocityBefore;  // before the step
    Vector3 lastCenter;      // in the world; StopAtWalls casts from here
    JointState* joint = nullptr;
    int depth = 0;  // in the hierarchy

    bool isInWorld = false;
    bool isChanged = true;  // mass, shape or how it takes part in the simulation
    bool isMoved = true;    // by something other than physics
    bool isPushed = true;   // velocities or forces were set

  private:
    using Parts = std::vector<std::pair<ColliderState*, ColliderShape::BodyPart>>;
    Parts FindParts();
    std::shared_ptr<btCollisionShape> Combine(const Parts& all, bool withDisabled) const;
    void SetMass(const Parts& all);
};

}  // namespace Engine

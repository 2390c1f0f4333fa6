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

/// What can touch others in the physics library.
struct Participant {
    virtual ~Participant() = default;
    /// The collider that a contact names by its place in a shape of several.
    virtual ColliderState& ColliderAt(int index) const = 0;

    int layer = 0;
    const RigidBody* body = nullptr;  // on the same object
    bool isTrigger = false;
};

/// Gives the library's object the material of a collider.
void SetMaterial(btCollisionObject& object, const ColliderState& collider);

/// A `RigidBody` in the physics library. The component owns the values that the game sees; they are handed
/// over before a step and taken back after it.
struct BodyState final : Participant, PoseWatcher {
    explicit BodyState(RigidBody& owner) : component(owner) { body = &owner; }

    void OnPoseChanged() override { isMoved = true; }
    ColliderState& ColliderAt(int index) const override {
        return *parts[parts.size() == 1 ? 0 : size_t(index)];
    }
    bool IsFree() const { return !component._isKinematic; }

    /// Makes everything anew that follows from its settings and colliders, and takes part from then on.
    void Build(btDiscreteDynamicsWorld& world);
    void TakeOut(btDiscreteDynamicsWorld& world);

    /// Before a step: puts it where its object is, and pushes it as the game has asked.
    void HandOver();
    /// After each part of a step: the middle of a continuous body goes through no wall, however fast and thin
    /// it is.
    void HoldBack();
    /// After the step: puts its object where it is. False when it sleeps.
    bool TakeBack();

    RigidBody& component;
    Transform* transform = nullptr;  // set while it is switched on
    std::shared_ptr<btRigidBody> rigid;
    std::shared_ptr<btCollisionShape> shape;
    std::vector<ColliderState*> parts;  // the colliders that are switched on
    Vector3 center;                     // its centre of mass, from the object's position along its axes
    Vector3 inertia;
    Vector3 velocityBefore;  // the step
    Vector3 lastCenter;      // in the world, where no wall was in between
    JointState* joint = nullptr;
    int depth = 0;  // in the hierarchy

    bool isInWorld = false;
    bool isChanged = true;  // mass, shape or the way in which it takes part
    bool isMoved = true;    // by somebody else than physics
    bool isPushed = true;   // velocities or forces were set

  private:
    using Parts = std::vector<std::pair<ColliderState*, ColliderShape::BodyPart>>;
    Parts FindParts();
    std::shared_ptr<btCollisionShape> Combine(const Parts& all, bool withDisabled) const;
    void SetMass(const Parts& all);
};

}  // namespace Engine

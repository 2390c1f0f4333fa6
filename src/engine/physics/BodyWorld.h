#pragma once

#include <memory>
#include <vector>

#include "engine/physics/CharacterJoint.h"
#include "engine/physics/ColliderTree.h"

class btRigidBody;
class btTypedConstraint;
struct btJointFeedback;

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

/// What a body keeps for the steps of physics.
struct BodyState final : Participant, PoseWatcher {
    explicit BodyState(RigidBody& owner) : component(owner) { body = &owner; }
    void OnPoseChanged() override { isMoved = true; }
    ColliderState& ColliderAt(int index) const override {
        return *parts[parts.size() == 1 ? 0 : size_t(index)];
    }

    RigidBody& component;
    Transform* transform = nullptr;  // set while it is switched on
    std::shared_ptr<btRigidBody> rigid;
    std::shared_ptr<btCollisionShape> shape;
    std::vector<ColliderState*> parts;  // that are switched on
    Vector3 center;                     // its centre of mass, from the object's position along its axes
    Vector3 inertia;
    Vector3 velocityBefore;  // the step
    JointState* joint = nullptr;
    int depth = 0;  // in the hierarchy

    bool isInWorld = false;
    bool isChanged = true;  // mass, shape or the way in which it takes part
    bool isMoved = true;    // by somebody else than physics
    bool isPushed = true;   // velocities or forces were set
};

struct JointState {
    explicit JointState(CharacterJoint& owner) : component(owner) {}

    CharacterJoint& component;
    bool isOn = false;
    bool isChanged = true;
    bool isConnected = false;  // the rest below is known
    bool hangsInWorld = false;
    bool isBroken = false;
    // Its rest: its own object as the connected one sees it, without scale.
    Vector3 restPosition;
    Quaternion restRotation;

    std::shared_ptr<btTypedConstraint> constraint;
    std::shared_ptr<btJointFeedback> feedback;
    BodyState* own = nullptr;        // what it holds together
    BodyState* connected = nullptr;  // null: the world
};

/// Moves all bodies, step by step, and tells components what touches what.
class BodyWorld {
  public:
    explicit BodyWorld(World& world);
    ~BodyWorld();
    static BodyWorld& Current();

    void Add(ColliderState& collider) { MarkChanged(collider); }
    /// Tells at once that it has left all triggers.
    void Remove(ColliderState& collider);
    void MarkChanged(ColliderState& collider);

    void Add(BodyState& body);
    void Remove(BodyState& body);
    void Add(JointState& joint);
    void Remove(JointState& joint);

    /// Makes what follows from its mass and colliders.
    void Build(BodyState& body);

  private:
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace Engine

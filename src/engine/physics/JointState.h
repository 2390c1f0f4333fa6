#pragma once

#include <memory>

#include "engine/physics/BodyState.h"
#include "engine/physics/CharacterJoint.h"

class btTypedConstraint;
struct btJointFeedback;

namespace Engine {

/// A `CharacterJoint` in the physics library.
struct JointState {
    explicit JointState(CharacterJoint& owner) : component(owner) {}

    /// Takes the present pose of both bodies as the joint's rest.
    void FindRest();

    /// Holds its bodies together, if they are there and one of them is free to move.
    void Connect(btDiscreteDynamicsWorld& world);
    void Disconnect(btDiscreteDynamicsWorld& world);

    bool IsOverloaded() const;
    /// Puts its own body back where it belongs when the two were torn too far apart.
    void Project();

    CharacterJoint& component;
    bool isChanged = true;
    bool isBroken = false;

    bool hasRest = false;
    bool hangsInWorld = false;  // else on a body, which may be gone by now
    // Its own object at rest, as the connected one sees it, without scale.
    Vector3 restPosition;
    Quaternion restRotation;

    std::shared_ptr<btTypedConstraint> constraint;
    std::shared_ptr<btJointFeedback> feedback;
    BodyState* own = nullptr;
    BodyState* connected = nullptr;  // null: the world
};

}  // namespace Engine

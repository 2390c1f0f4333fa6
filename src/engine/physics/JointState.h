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

    /// Makes the current pose of both bodies the rest pose of the joint.
    void SetRestPose();

    /// Connects its bodies if they exist and one of them is free to move.
    void Connect(btDiscreteDynamicsWorld& world);
    void Disconnect(btDiscreteDynamicsWorld& world);

    bool IsOverloaded() const;
    /// Puts its own body back in place if the two were pulled too far apart.
    void Project();

    CharacterJoint& component;
    bool isChanged = true;
    bool isBroken = false;

    bool hasRest = false;
    bool hangsInWorld = false;  // otherwise on a body, which may have been destroyed
    // The rest pose of its own object in the unscaled space of the connected one.
    Vector3 restPosition;
    Quaternion restRotation;

    std::shared_ptr<btTypedConstraint> constraint;
    std::shared_ptr<btJointFeedback> feedback;
    BodyState* own = nullptr;
    BodyState* connected = nullptr;  // null: the world, or no active body
};

}  // namespace Engine

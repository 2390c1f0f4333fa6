#include "engine/physics/JointState.h"

#include <BulletDynamics/ConstraintSolver/btGeneric6DofSpring2Constraint.h>
#include <btBulletDynamicsCommon.h>

#include "engine/physics/BulletMath.h"
#include "engine/scene/Clock.h"

namespace Engine {
namespace {

/// Returns these columns: the twist axis, the first swing axis, and the one perpendicular to both.
btMatrix3x3 AxesOf(const JointSettings& settings) {
    const auto usable = [](const Vector3& v, const Vector3& otherwise) {
        return v.LengthSquared() > 1e-6f ? v.Normalized() : otherwise;
    };
    const Vector3 x = usable(settings.axis, Vector3::Right);
    // A swing axis parallel to the twist axis is meaningless: use any perpendicular one.
    const Vector3 any = std::abs(x.y) < 0.9f ? Vector3::Up : Vector3::Forward;
    const Vector3 y =
        usable(Vector3::ProjectOnPlane(settings.swingAxis, x), Vector3::ProjectOnPlane(any, x).Normalized());
    const Vector3 z = Vector3::Cross(x, y);
    return {x.x, y.x, z.x, x.y, y.y, z.y, x.z, y.z, z.z};
}

void SetLimit(btGeneric6DofSpring2Constraint& constraint, int axis, float low, float high,
              const JointSettings::Spring& spring, float bounciness) {
    // For the library, a low limit above the high one means no limit.
    const bool isLimited = high - low < 360;
    constraint.setLimit(axis, isLimited ? low * DegreesToRadians : 1,
                        isLimited ? high * DegreesToRadians : -1);
    constraint.setBounce(axis, bounciness);
    if (spring.spring <= 0) return;
    const float pull = Clock::PhysicsStepLength * spring.spring;
    constraint.setParam(BT_CONSTRAINT_STOP_ERP, pull / (pull + spring.damper), axis);
    constraint.setParam(BT_CONSTRAINT_STOP_CFM, 1 / (pull + spring.damper), axis);
}

}  // namespace

void JointState::SetRestPose() {
    const Ref<Transform> pose = component.GetTransform();
    restPosition = pose->Position();
    restRotation = pose->Rotation();
    hangsInWorld = !component._connectedBody;
    if (!hangsInWorld) {
        const Ref<Transform> other = component._connectedBody->GetTransform();
        const Quaternion back = other->Rotation().Inverse();
        restPosition = back * (pose->Position() - other->Position());
        restRotation = back * pose->Rotation();
    }
    hasRest = true;
    isBroken = false;
    isChanged = true;
}

void JointState::Connect(btDiscreteDynamicsWorld& world) {
    Disconnect(world);
    isChanged = false;
    const auto stateOf = [](const Ref<RigidBody>& body) {
        return body && body->_state->rigid && body->IsActiveAndEnabled() ? body->_state.get() : nullptr;
    };
    own = stateOf(component.GetComponent<RigidBody>());
    connected = stateOf(component._connectedBody);
    if (isBroken || !own || (!connected && !hangsInWorld)) return;
    if (!own->IsFree() && !(connected && connected->IsFree())) return;

    const JointSettings& settings = component._settings;
    const Vector3 anchor = Vector3::Scale(settings.anchor, own->transform->WorldScale());
    const btTransform ownFrame(AxesOf(settings), ToBullet(anchor - own->center));
    Vector3 otherAnchor = restPosition + restRotation * anchor;
    if (!settings.findsConnectedAnchor) {
        const Vector3 scale = connected ? connected->transform->WorldScale() : Vector3::One;
        otherAnchor = Vector3::Scale(settings.connectedAnchor, scale);
    }
    if (connected) otherAnchor -= connected->center;
    const btTransform otherFrame(btMatrix3x3(ToBullet(restRotation)) * ownFrame.getBasis(),
                                 ToBullet(otherAnchor));

    auto made = std::make_shared<btGeneric6DofSpring2Constraint>(
        connected ? *connected->rigid : btTypedConstraint::getFixedBody(), *own->rigid, otherFrame, ownFrame);
    made->setLinearLowerLimit({0, 0, 0});
    made->setLinearUpperLimit({0, 0, 0});
    const auto& [twist, swing1, swing2] = std::tie(settings.highTwist, settings.swing1, settings.swing2);
    // The library's angles have the opposite sign.
    SetLimit(*made, 3, -twist.limit, -settings.lowTwist.limit, settings.twistSpring, twist.bounciness);
    SetLimit(*made, 4, -swing1.limit, swing1.limit, settings.swingSpring, swing1.bounciness);
    SetLimit(*made, 5, -swing2.limit, swing2.limit, settings.swingSpring, swing2.bounciness);

    feedback = std::make_shared<btJointFeedback>();
    made->setJointFeedback(feedback.get());
    world.addConstraint(made.get(), !settings.connectedBodiesCollide);
    constraint = std::move(made);
    own->joint = this;
}

void JointState::Disconnect(btDiscreteDynamicsWorld& world) {
    if (!constraint) return;
    world.removeConstraint(constraint.get());
    constraint = nullptr;
    own->joint = nullptr;
    own->rigid->activate(true);
    if (connected) connected->rigid->activate(true);
}

bool JointState::IsOverloaded() const {
    return constraint && (feedback->m_appliedForceBodyB.length() > component._settings.breakForce ||
                          feedback->m_appliedTorqueBodyB.length() > component._settings.breakTorque);
}

void JointState::Project() {
    const JointSettings& settings = component._settings;
    if (!settings.isProjected) return;
    const auto& joint = static_cast<const btGeneric6DofSpring2Constraint&>(*constraint);
    const btTransform otherPose =
        connected ? connected->rigid->getWorldTransform() : btTransform::getIdentity();
    btTransform pose = own->rigid->getWorldTransform();
    const btVector3 gap =
        otherPose * joint.getFrameOffsetA().getOrigin() - pose * joint.getFrameOffsetB().getOrigin();
    if (gap.length() <= settings.projectionDistance) return;
    pose.setOrigin(pose.getOrigin() + gap);
    own->rigid->setWorldTransform(pose);
    own->rigid->setInterpolationWorldTransform(pose);
}

}  // namespace Engine

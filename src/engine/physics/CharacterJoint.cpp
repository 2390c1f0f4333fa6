#include "engine/physics/CharacterJoint.h"

#include "engine/physics/BodyWorld.h"

namespace Engine {

using Limit = JointSettings::Limit;
using Spring = JointSettings::Spring;
FIELDS(Limit, limit, bounciness, contactDistance)
FIELDS(Spring, spring, damper)
FIELDS(JointSettings, anchor, findsConnectedAnchor, connectedAnchor, axis, lowTwist, highTwist, twistSpring,
       swingAxis, swing1, swing2, swingSpring, isProjected, projectionDistance, projectionAngle, breakForce,
       breakTorque, connectedBodiesCollide, isPreprocessed)
FIELDS(CharacterJoint, _settings, _connectedBody)

CharacterJoint::CharacterJoint() : _state(std::make_unique<JointState>(*this)) {}
CharacterJoint::~CharacterJoint() = default;

void CharacterJoint::WhenCreated() {
    if (!_state->hasRest) _state->SetRestPose();
}
void CharacterJoint::WhenEnabled() {
    BodyWorld::Current().Add(*_state);
}
void CharacterJoint::WhenDisabled() {
    BodyWorld::Current().Remove(*_state);
}

void CharacterJoint::SetSettings(const JointSettings& settings) {
    _settings = settings;
    _state->isChanged = true;
}

void CharacterJoint::SetConnectedBody(const Ref<RigidBody>& body) {
    _connectedBody = body;
    _state->SetRestPose();
}

bool CharacterJoint::IsBroken() const {
    return _state->isBroken;
}

}  // namespace Engine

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
    if (!_state->isConnected) FindRest();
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
    FindRest();
}

void CharacterJoint::FindRest() {
    const Ref<Transform> own = GetTransform();
    _state->hangsInWorld = !_connectedBody;
    _state->restPosition = own->Position();
    _state->restRotation = own->Rotation();
    if (_connectedBody) {
        const Ref<Transform> other = _connectedBody->GetTransform();
        const Quaternion back = other->Rotation().Inverse();
        _state->restPosition = back * (own->Position() - other->Position());
        _state->restRotation = back * own->Rotation();
    }
    _state->isConnected = true;
    _state->isBroken = false;
    _state->isChanged = true;
}

bool CharacterJoint::IsBroken() const {
    return _state->isBroken;
}

}  // namespace Engine

#include "engine/physics/RigidBody.h"

#include "engine/physics/BodyWorld.h"

namespace Engine {

FIELDS(RigidBody, _mass, _drag, _angularDrag, _usesGravity, _isKinematic, _detectsCollisions, _isContinuous)

RigidBody::RigidBody() : _state(std::make_unique<BodyState>(*this)) {}
RigidBody::~RigidBody() = default;

void RigidBody::WhenEnabled() {
    BodyWorld::Current().Add(*_state);
}
void RigidBody::WhenDisabled() {
    BodyWorld::Current().Remove(*_state);
    // Pools disable bodies in flight: they must be at rest when they are enabled again.
    _velocity = _angularVelocity = _force = _torque = {};
}

// --- Properties ---

template <class T>
void RigidBody::Set(T& field, const T& value) {
    if (field == value) return;
    field = value;
    _state->isChanged = true;
}

void RigidBody::SetMass(float mass) {
    if (!(mass >= 0)) throw OutOfRangeError("a body cannot have a mass of " + Engine::ToText(mass));
    Set(_mass, mass);
}
void RigidBody::SetDrag(float drag) {
    Set(_drag, drag);
}
void RigidBody::SetAngularDrag(float drag) {
    Set(_angularDrag, drag);
}
void RigidBody::SetInertiaTensor(const Vector3& inertia) {
    Set(_inertia, std::optional(inertia));
}
Vector3 RigidBody::InertiaTensor() const {
    if (_inertia) return *_inertia;
    BodyWorld::Current().Build(*_state);
    return _state->inertia;
}

void RigidBody::SetUsesGravity(bool usesGravity) {
    Set(_usesGravity, usesGravity);
}
void RigidBody::SetKinematic(bool isKinematic) {
    Set(_isKinematic, isKinematic);
}
void RigidBody::SetDetectsCollisions(bool detects) {
    Set(_detectsCollisions, detects);
}
void RigidBody::SetContinuous(bool isContinuous) {
    Set(_isContinuous, isContinuous);
}

// --- Motion ---

void RigidBody::SetVelocity(const Vector3& velocity) {
    _velocity = velocity;
    _state->isPushed = true;
}
void RigidBody::SetAngularVelocity(const Vector3& velocity) {
    _angularVelocity = velocity;
    _state->isPushed = true;
}
void RigidBody::TurnTo(const Quaternion& rotation) {
    GetTransform()->SetRotation(rotation);
}

void RigidBody::AddForce(const Vector3& force) {
    if (_isKinematic) return;
    _force += force;
    _state->isPushed = true;
}
void RigidBody::AddTorque(const Vector3& torque) {
    if (_isKinematic) return;
    _torque += torque;
    _state->isPushed = true;
}
void RigidBody::AddImpulse(const Vector3& impulse) {
    if (!_isKinematic && _mass > 0) SetVelocity(_velocity + impulse / _mass);
}
void RigidBody::AddAngularVelocity(const Vector3& change) {
    if (!_isKinematic) SetAngularVelocity(_angularVelocity + change);
}

}  // namespace Engine

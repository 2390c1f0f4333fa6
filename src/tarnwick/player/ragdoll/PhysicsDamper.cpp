#include "tarnwick/player/ragdoll/PhysicsDamper.h"

#include "engine/physics/RigidBody.h"
#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick::Player::Ragdoll::Test {

FIELDS(PhysicsDamper, _connectedBody, _dampingCurve, _dampingFactor)

void PhysicsDamper::CopyFrom(const PhysicsDamper& source) {
    _dampingCurve = source._dampingCurve;
    _dampingFactor = source._dampingFactor;
}

void PhysicsDamper::WhenCreated() {
    _body = GetComponent<RigidBody>();
}

void PhysicsDamper::EachPhysicsStep() {
    Vector3 spin = _body->AngularVelocity();
    if (_connectedBody) spin = spin - _connectedBody->AngularVelocity();
    const float speed = spin.Length();
    if (speed <= 0) return;
    const float loss = std::min(speed, _dampingCurve.Evaluate(speed) * Clock::FrameTime() * _dampingFactor);
    _body->AddAngularVelocity(spin * (-loss / speed));
}

}  // namespace Vornhelm::Tarnwick::Player::Ragdoll::Test

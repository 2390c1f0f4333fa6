#pragma once

#include "engine/math/Curve.h"
#include "tarnwick/core/Engine.h"

namespace Engine {
class RigidBody;
}

namespace Vornhelm::Tarnwick::Player::Ragdoll::Test {

/// Slows the spin of its object's body relative to another body, or to the world, so that limbs don't flail.
class PhysicsDamper : public Component {
    REFLECTED(PhysicsDamper, Component)

  public:
    void CopyFrom(const PhysicsDamper& source);
    void SetConnectedBody(const Ref<RigidBody>& body) { _connectedBody = body; }

  protected:
    void WhenCreated() override;
    void EachPhysicsStep() override;

  private:
    Ref<RigidBody> _connectedBody;
    Curve _dampingCurve;  // deceleration in rad/s², by spin in rad/s
    float _dampingFactor = 1;

    Ref<RigidBody> _body;
};

}  // namespace Vornhelm::Tarnwick::Player::Ragdoll::Test

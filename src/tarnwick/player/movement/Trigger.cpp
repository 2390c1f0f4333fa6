#include "tarnwick/player/movement/Trigger.h"

#include "engine/physics/RigidBody.h"

namespace Vornhelm::Tarnwick::Player::Movement {

FIELDS(Trigger)

/// Only objects with a rigid body are notified of what they touch.
void Trigger::WhenCreated() {
    const auto body = GetObject()->AddComponent<RigidBody>();
    body->SetKinematic(true);
    body->SetMass(0);
    body->SetUsesGravity(false);
}

}  // namespace Vornhelm::Tarnwick::Player::Movement

#include "tarnwick/player/movement/Trigger.h"

#include "engine/physics/RigidBody.h"

namespace Vornhelm::Tarnwick::Player::Movement {

FIELDS(Trigger)

/// Contacts are only reported if one of the two objects has a rigid body, and the ground has none.
void Trigger::WhenCreated() {
    const auto body = GetObject()->AddComponent<RigidBody>();
    body->SetKinematic(true);
    body->SetMass(0);
    body->SetUsesGravity(false);
}

}  // namespace Vornhelm::Tarnwick::Player::Movement

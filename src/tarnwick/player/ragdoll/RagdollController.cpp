#include "tarnwick/player/ragdoll/RagdollController.h"

#include "tarnwick/player/hit/HitData.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(RagdollController)

// Not built yet.

void RagdollController::Simulate(const Ref<Player::BipedMap>& pose, const Vector3& characterVelocity,
                                 const Hit::HitData& hitData) {}
void RagdollController::Hit(const Vector3& impulse, BipedMap::Bone bone) {}

}  // namespace Vornhelm::Tarnwick::Player

#include "tarnwick/player/ragdoll/RagdollManager.h"

#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/player/ragdoll/RagdollController.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(RagdollManager)

// Not built yet: who dies vanishes.

RagdollRequest::RagdollRequest(int32_t playerId, const std::string& modelId, const Ref<Player::BipedMap>& map,
                               const Vector3& characterVelocity)
    : _playerId(playerId), _bipedMap(map), _characterVelocity(characterVelocity) {}

void RagdollManager::Initialize(const PlayerCharacters& ctCharacters, const PlayerCharacters& trCharacters,
                                int poolSize, bool autoDestroy) {}
void RagdollManager::Simulate(const RagdollRequest& request, const Hit::HitData& hitData) {}
void RagdollManager::ReturnToPool(const Ref<RagdollController>& ragdoll) {}
Ref<RagdollController> RagdollManager::FindRagdoll(int32_t playerId) const {
    return nullptr;
}

}  // namespace Vornhelm::Tarnwick::Player

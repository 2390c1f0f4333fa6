#include "tarnwick/player/camera/PlayerMainCamera.h"

#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/hit/HitData.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(PlayerMainCamera)

// Not built yet.

void PlayerMainCamera::Bind(const Ref<PlayerController>& player, const Ref<Transform>& holder) {}
void PlayerMainCamera::Unbind() {}
void PlayerMainCamera::PlayHitReaction(const Hit::HitData& hitData) {}

}  // namespace Vornhelm::Tarnwick::Player

#include "tarnwick/effects/camera/PlayerSpawnEffect.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(PlayerSpawnEffect)

void PlayerSpawnEffect::Play() {}
void PlayerSpawnEffect::PlayCameraAnimation() {}

}  // namespace Vornhelm::Tarnwick::Effects

#include "tarnwick/effects/camera/BombExplosionEffect.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(BombExplosionEffect)

void BombExplosionEffect::Play() {}
void BombExplosionEffect::Stop() {}
void BombExplosionEffect::PlayCameraAnimation() {}

}  // namespace Vornhelm::Tarnwick::Effects

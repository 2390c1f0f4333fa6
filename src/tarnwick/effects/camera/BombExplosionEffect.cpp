#include "tarnwick/effects/camera/BombExplosionEffect.h"

#include "engine/runtime/Journal.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/effects/camera/CameraAnimationController.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(BombExplosionEffectParameters)
FIELDS(BombExplosionEffect)

void BombExplosionEffect::WhenCreated() {
    ColorGradingSupportEffect::WhenCreated();
    _parameters =
        ResourceLoader::Load<BombExplosionEffectParameters>("Settings/BombExplosionEffectParameters");
}

void BombExplosionEffect::Play() {
    _routine = StartRoutine(ExplosionRoutine());
}
void BombExplosionEffect::Stop() {
    _routine.Stop();
    _routine = {};
}

Routine BombExplosionEffect::ExplosionRoutine() {
    PlayCameraAnimation();
    Journal::Info("The bomb's explosion is shown");
    co_yield LookRoutine(_parameters->Look(), _parameters->Duration());
    _routine = {};
}

void BombExplosionEffect::PlayCameraAnimation() {
    _cameraAnimation->PlayExplosion();
}
AssetRef<AnimatorController> BombExplosionEffect::AnimatorController() const {
    return _parameters->AnimatorController();
}

}  // namespace Vornhelm::Tarnwick::Effects

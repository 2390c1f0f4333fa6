#include "tarnwick/effects/camera/PlayerSpawnEffect.h"

#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/effects/camera/CameraAnimationController.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(PlayerSpawnEffectParameters)
FIELDS(PlayerSpawnEffect)

void PlayerSpawnEffect::WhenCreated() {
    ColorGradingSupportEffect::WhenCreated();
    _parameters = ResourceLoader::Load<PlayerSpawnEffectParameters>("Settings/PlayerSpawnEffectParameters");
}

void PlayerSpawnEffect::Play() {
    PlayCameraAnimation();
    StartRoutine(LookRoutine(_parameters->Look(), _parameters->Duration()));
}

void PlayerSpawnEffect::PlayCameraAnimation() {
    _cameraAnimation->PlaySpawn();
}
AssetRef<AnimatorController> PlayerSpawnEffect::AnimatorController() const {
    return _parameters->AnimatorController();
}

}  // namespace Vornhelm::Tarnwick::Effects

#include "tarnwick/effects/camera/CameraAnimationController.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(CameraAnimationController)

void CameraAnimationController::PlayExplosion() {}
void CameraAnimationController::PlayDeath() {}
void CameraAnimationController::PlaySpawn() {}
void CameraAnimationController::PlayHit(int) {}
void CameraAnimationController::EnableAnimator() {}
void CameraAnimationController::DisableAnimator() {}

}  // namespace Vornhelm::Tarnwick::Effects

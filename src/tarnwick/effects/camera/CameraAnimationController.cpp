#include "tarnwick/effects/camera/CameraAnimationController.h"

#include "engine/animation/Animator.h"
#include "engine/math/Random.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/player/PlayerNames.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(CameraAnimationController)

using Player::CameraParameters;

static Ref<Animator> AnimatorOf(const CameraAnimationController& camera) {
    return ComponentExtensions::GetRequiredComponent<Animator>(camera.GetObject());
}

void CameraAnimationController::PlayExplosion() {
    AnimatorOf(*this)->SetTrigger(CameraParameters::Explosion);
}
void CameraAnimationController::PlayDeath() {
    AnimatorOf(*this)->SetTrigger(CameraParameters::Death);
}
void CameraAnimationController::PlaySpawn() {
    AnimatorOf(*this)->SetTrigger(CameraParameters::Spawn);
}
void CameraAnimationController::PlayHit(int direction) {
    const Ref<Animator> animator = AnimatorOf(*this);
    animator->SetInteger(CameraParameters::HitVariant, Random::Shared().Int(0, 3));
    animator->SetInteger(CameraParameters::HitDirection, direction);
    animator->SetTrigger(CameraParameters::Hit);
}

void CameraAnimationController::EnableAnimator() {
    AnimatorOf(*this)->SetEnabled(true);
}
void CameraAnimationController::DisableAnimator() {
    AnimatorOf(*this)->SetEnabled(false);
}

}  // namespace Vornhelm::Tarnwick::Effects

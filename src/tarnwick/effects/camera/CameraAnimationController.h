#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Effects {

/// Plays short movements of the main camera. It is on the same object as the camera's animator.
class CameraAnimationController : public Component {
    REFLECTED(CameraAnimationController, Component)

  public:
    void PlayExplosion();
    void PlayDeath();
    void PlaySpawn();
    /// `direction` is where the player was hit from: 0 the front, 2 the back, 1 and 3 the sides.
    void PlayHit(int direction);

    void EnableAnimator();
    void DisableAnimator();
};

}  // namespace Vornhelm::Tarnwick::Effects

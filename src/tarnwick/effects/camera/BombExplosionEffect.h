#pragma once

#include "tarnwick/effects/camera/ColorGradingSupportEffect.h"

namespace Vornhelm::Tarnwick::Effects {

/// assets/Settings/BombExplosionEffectParameters.yaml
class BombExplosionEffectParameters : public ColorEffectParameters {
    REFLECTED(BombExplosionEffectParameters, ColorEffectParameters)
};

/// The bomb's explosion, which dazzles and shakes players at any distance.
class BombExplosionEffect : public ColorGradingSupportEffect {
    REFLECTED(BombExplosionEffect, ColorGradingSupportEffect)

  public:
    void Play();
    /// Leaves the colours as they are: the next effect sets its own.
    void Stop();
    void PlayCameraAnimation() override;
    AssetRef<Engine::AnimatorController> AnimatorController() const override;

  protected:
    void WhenCreated() override;

  private:
    Routine ExplosionRoutine();

    AssetRef<BombExplosionEffectParameters> _parameters;
    RoutineHandle _routine;
};

}  // namespace Vornhelm::Tarnwick::Effects

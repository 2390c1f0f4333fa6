#pragma once

#include "tarnwick/effects/camera/ColorGradingSupportEffect.h"

namespace Vornhelm::Tarnwick::Effects {

/// assets/Settings/PlayerSpawnEffectParameters.yaml
class PlayerSpawnEffectParameters : public ColorEffectParameters {
    REFLECTED(PlayerSpawnEffectParameters, ColorEffectParameters)
};

/// Shows cool, bright colours when the player spawns for a new round.
class PlayerSpawnEffect : public ColorGradingSupportEffect {
    REFLECTED(PlayerSpawnEffect, ColorGradingSupportEffect)

  public:
    void Play();
    void PlayCameraAnimation() override;
    AssetRef<Engine::AnimatorController> AnimatorController() const override;

  protected:
    void WhenCreated() override;

  private:
    AssetRef<PlayerSpawnEffectParameters> _parameters;
};

}  // namespace Vornhelm::Tarnwick::Effects

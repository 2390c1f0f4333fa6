#pragma once

#include "tarnwick/effects/camera/ColorGradingSupportEffect.h"

namespace Vornhelm::Tarnwick::Effects {

/// assets/Settings/PlayerSpawnEffectParameters.yaml
class PlayerSpawnEffectParameters : public Asset {
    REFLECTED(PlayerSpawnEffectParameters, Asset)

  public:
    const AssetRef<Engine::AnimatorController>& AnimatorController() const { return _animatorController; }
    float Duration() const { return _duration; }
    const AssetRef<Texture>& Look() const { return _effect; }

  private:
    AssetRef<Engine::AnimatorController> _animatorController;
    float _duration = 0;  // seconds, half of them at full strength
    AssetRef<Texture> _effect;
};

/// A new life begins in cool, bright colours.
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

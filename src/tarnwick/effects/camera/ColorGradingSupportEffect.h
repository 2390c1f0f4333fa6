#pragma once

#include "engine/animation/AnimatorController.h"
#include "engine/drawing/ColorGrading.h"
#include "engine/drawing/Texture.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Effects {

class CameraAnimationController;

/// Base of effects that lay a look over the whole picture for a while, and move the camera that they sit on.
class ColorGradingSupportEffect : public Component {
    REFLECTED(ColorGradingSupportEffect, Component)

  public:
    virtual void PlayCameraAnimation() {}
    virtual AssetRef<Engine::AnimatorController> AnimatorController() const = 0;

  protected:
    void WhenCreated() override;

    void ShowLook(const AssetRef<Texture>& look);
    void EndLook();
    /// Back to the picture's own colours.
    Routine BlendAway(float seconds);
    /// For half of the time the look shows in full, then it blends away, but not faster than eyes like.
    Routine LookRoutine(AssetRef<Texture> look, float seconds);

    Ref<CameraAnimationController> _cameraAnimation;

  private:
    Ref<ColorGrading> _colorGrading;
};

/// What such an effect looks like, how the camera moves with it, and how long it lasts.
class ColorEffectParameters : public Asset {
    REFLECTED(ColorEffectParameters, Asset)

  public:
    const AssetRef<Engine::AnimatorController>& AnimatorController() const { return _animatorController; }
    float Duration() const { return _duration; }
    const AssetRef<Texture>& Look() const { return _effect; }

  private:
    AssetRef<Engine::AnimatorController> _animatorController;
    float _duration = 0;  // seconds, half of them at full strength
    AssetRef<Texture> _effect;
};

}  // namespace Vornhelm::Tarnwick::Effects

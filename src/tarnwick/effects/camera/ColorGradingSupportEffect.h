#pragma once

#include "engine/animation/AnimatorController.h"
#include "engine/drawing/ColorGrading.h"
#include "engine/drawing/Texture.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Effects {

class CameraAnimationController;

/// Base of effects that change the colours of the whole picture for a while, and move the camera that they
/// are on.
class ColorGradingSupportEffect : public Component {
    REFLECTED(ColorGradingSupportEffect, Component)

  public:
    virtual void PlayCameraAnimation() {}
    virtual AssetRef<Engine::AnimatorController> AnimatorController() const = 0;

  protected:
    void WhenCreated() override;

    void ShowLook(const AssetRef<Texture>& look);
    void EndLook();
    /// Blends back to the picture's own colours.
    Routine BlendAway(float seconds);
    /// Shows the look at full strength for half of the time, then blends it away, but not uncomfortably fast.
    Routine LookRoutine(AssetRef<Texture> look, float seconds);

    Ref<CameraAnimationController> _cameraAnimation;

  private:
    Ref<ColorGrading> _colorGrading;
};

/// The look of such an effect, the movement of the camera, and the duration.
class ColorEffectParameters : public Asset {
    REFLECTED(ColorEffectParameters, Asset)

  public:
    const AssetRef<Engine::AnimatorController>& AnimatorController() const { return _animatorController; }
    float Duration() const { return _duration; }
    const AssetRef<Texture>& Look() const { return _effect; }

  private:
    AssetRef<Engine::AnimatorController> _animatorController;
    float _duration = 0;  // seconds; the end may take longer, see LookRoutine
    AssetRef<Texture> _effect;
};

}  // namespace Vornhelm::Tarnwick::Effects

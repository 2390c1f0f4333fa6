#include "tarnwick/effects/camera/ColorGradingSupportEffect.h"

#include "engine/scene/Clock.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/effects/camera/CameraAnimationController.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(ColorEffectParameters, _animatorController, _duration, _effect)
FIELDS(ColorGradingSupportEffect)

static constexpr float ShortestFade = 1.7f;  // seconds

void ColorGradingSupportEffect::WhenCreated() {
    _cameraAnimation = ComponentExtensions::GetRequiredComponent<CameraAnimationController>(GetObject());
    _colorGrading = GetComponent<ColorGrading>();
}

void ColorGradingSupportEffect::ShowLook(const AssetRef<Texture>& look) {
    _colorGrading->SetBlendAmount(0);
    _colorGrading->SetLookUpTexture(look);
}
void ColorGradingSupportEffect::EndLook() {
    ShowLook(nullptr);
}

Routine ColorGradingSupportEffect::BlendAway(float seconds) {
    for (; _colorGrading->BlendAmount() < 1; co_yield Wait::Frame()) {
        _colorGrading->SetBlendAmount(_colorGrading->BlendAmount() + Clock::FrameTime() / seconds);
    }
}

Routine ColorGradingSupportEffect::LookRoutine(AssetRef<Texture> look, float seconds) {
    const float half = seconds * 0.5f;
    ShowLook(look);
    co_yield Wait::Seconds(half);
    co_yield BlendAway(std::max(half, ShortestFade));
    EndLook();
}

}  // namespace Vornhelm::Tarnwick::Effects

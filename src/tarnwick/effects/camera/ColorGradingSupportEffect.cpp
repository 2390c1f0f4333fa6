#include "tarnwick/effects/camera/ColorGradingSupportEffect.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/effects/camera/CameraAnimationController.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(ColorEffectParameters, _animatorController, _duration, _effect)
FIELDS(ColorGradingSupportEffect)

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

bool ColorGradingSupportEffect::BlendAway(float step) {
    const float amount = _colorGrading->BlendAmount();
    if (amount >= 1) return false;
    _colorGrading->SetBlendAmount(amount + step);
    return true;
}

Routine ColorGradingSupportEffect::LookRoutine(AssetRef<Texture> look, float seconds) {
    const float half = seconds * 0.5f;
    ShowLook(look);
    co_yield Wait::Seconds(half);
    while (BlendAway(0.01f)) co_yield Wait::Seconds(half / 100);
    EndLook();
}

}  // namespace Vornhelm::Tarnwick::Effects

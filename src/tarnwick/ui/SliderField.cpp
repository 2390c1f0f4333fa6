#include "tarnwick/ui/SliderField.h"

#include "engine/math/Numbers.h"
#include "tarnwick/ui/DecimalText.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(FloatSlider)
FIELDS(IntSlider)

void FloatSlider::SetValue(const float& value) {
    Slider()->SetValue(value);
}
std::string FloatSlider::FormatValue(float value) const {
    return DecimalText(Engine::ToText(std::round(value * 100) / 100));
}

void IntSlider::SetValue(const int& value) {
    if (Approximately(Slider()->Value(), float(value))) {
        OnSliderChanged(float(value));
    } else {
        Slider()->SetValue(float(value));
    }
}
int IntSlider::FromSlider(float value) const {
    return ToInt32(value);
}

}  // namespace Vornhelm::Tarnwick::UI

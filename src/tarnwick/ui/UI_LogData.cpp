#include "tarnwick/ui/UI_LogData.h"

namespace Vornhelm::Tarnwick {

FIELDS(UI_LogData, _label, _valueText, _slider, _minimum, _maximum, _free)

void UI_LogData::Show(const std::string& caption, float value, Type type) {
    GetObject()->SetActive(true);
    _label->SetText(caption);
    _free = false;
    _slider->GetObject()->SetActive(type == Type::Slider);
    _valueText->GetObject()->SetActive(type == Type::Text);
    if (type == Type::Slider) _slider->SetValue((value - _minimum) / (_maximum - _minimum));
    if (type == Type::Text) _valueText->SetText(Engine::ToText(value));
}

void UI_LogData::EachFrame() {
    _free = true;
    GetObject()->SetActive(false);
}

}  // namespace Vornhelm::Tarnwick

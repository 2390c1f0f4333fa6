#pragma once

#include "engine/canvas/Slider.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/ui/Field.h"

namespace Vornhelm::Tarnwick::UI {

/// A number that is chosen with a slider or typed into the box beside it. Until a value is stored, it is 0
/// and the box is empty.
template <class T>
class SliderField : public Field<T> {
    REFLECTED_TEMPLATE(SliderField, Field<T>, _numText, _slider)

  public:
    /// For setting its range and whole-number mode.
    const Ref<Engine::Slider>& Slider() const { return _slider; }

  protected:
    void WhenCreated() override {
        _numText->SetText("");
        _numText->Edited().Add(Action<const std::string&>(this, &SliderField::OnTextEdited));
        _numText->EndedEditing().Add(Action<const std::string&>(this, &SliderField::OnEditingEnded));
        _slider->SetValue(_slider->Least());
        _slider->Changed().Add(Action<float>(this, &SliderField::OnSliderChanged));
    }

    virtual T FromSlider(float value) const = 0;
    virtual std::string FormatValue(T value) const = 0;

    void OnSliderChanged(float value) {
        const T taken = FromSlider(value);
        if (!_numText->IsFocused()) _numText->SetText(FormatValue(taken));
        Field<T>::SetValue(taken);
    }

  private:
    /// Ignores text that is not a number. In any case, the box then shows the slider's value.
    void OnEditingEnded(const std::string& text) {
        OnTextEdited(text);
        _numText->SetText(FormatValue(FromSlider(_slider->Value())));
    }
    /// Also called while the player is typing, so that a price beside the box matches the number.
    void OnTextEdited(const std::string& text) {
        // Half of the world writes a decimal comma.
        const std::optional<T> number = TryParse<T>(Engine::Replace(text, ",", "."));
        if (number && std::isfinite(float(*number))) _slider->SetValue(float(*number));
    }

    Ref<TextInput> _numText;
    Ref<Engine::Slider> _slider;
};

class FloatSlider : public SliderField<float> {
    REFLECTED(FloatSlider, SliderField<float>)

  public:
    /// The slider clamps the value to its range. Nothing is stored if the slider already has that value.
    void SetValue(const float& value) override;

  protected:
    float FromSlider(float value) const override { return value; }
    std::string FormatValue(float value) const override;
};

class IntSlider : public SliderField<int> {
    REFLECTED(IntSlider, SliderField<int>)

  public:
    /// The slider clamps the value to its range.
    void SetValue(const int& value) override;

  protected:
    int FromSlider(float value) const override;
    std::string FormatValue(int value) const override { return Engine::ToText(value); }
};

}  // namespace Vornhelm::Tarnwick::UI

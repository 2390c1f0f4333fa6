#pragma once

#include "engine/canvas/Slider.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/ui/Field.h"

namespace Vornhelm::Tarnwick::UI {

/// A number that is chosen with a slider or typed into the box beside it. The value is 0 and the box empty
/// until either is used or the value is set.
template <class T>
class SliderField : public Field<T> {
    REFLECTED_TEMPLATE(SliderField, Field<T>, _numText, _slider)

  public:
    /// For its range and whole-number mode.
    const Ref<Engine::Slider>& Slider() const { return _slider; }

  protected:
    void WhenCreated() override {
        _numText->SetText("");
        _numText->Edited().Add(Action<const std::string&>(this, &SliderField::FollowText));
        _numText->EndedEditing().Add(Action<const std::string&>(this, &SliderField::TakeText));
        _slider->SetValue(_slider->Least());
        _slider->Changed().Add(Action<float>(this, &SliderField::TakeSlider));
    }

    virtual T FromSlider(float value) const = 0;
    virtual std::string ToBox(T value) const = 0;

    void TakeSlider(float value) {
        const T taken = FromSlider(value);
        if (!_numText->IsFocused()) _numText->SetText(ToBox(taken));
        Field<T>::SetValue(taken);
    }

  private:
    /// What is no number changes nothing. Either way the box then says what the slider shows.
    void TakeText(const std::string& text) {
        FollowText(text);
        _numText->SetText(ToBox(FromSlider(_slider->Value())));
    }
    /// While the player types, too: a price beside it would be that of another number when he buys.
    void FollowText(const std::string& text) {
        // Half of the world writes a comma.
        const std::optional<T> number = TryParse<T>(Engine::Replace(text, ",", "."));
        if (number && std::isfinite(float(*number))) _slider->SetValue(float(*number));
    }

    Ref<TextInput> _numText;
    Ref<Engine::Slider> _slider;
};

class FloatSlider : public SliderField<float> {
    REFLECTED(FloatSlider, SliderField<float>)

  public:
    /// The slider brings it into its range. Nothing is called when the slider stands there already.
    void SetValue(const float& value) override;

  protected:
    float FromSlider(float value) const override { return value; }
    std::string ToBox(float value) const override;
};

class IntSlider : public SliderField<int> {
    REFLECTED(IntSlider, SliderField<int>)

  public:
    /// The slider brings it into its range.
    void SetValue(const int& value) override;

  protected:
    int FromSlider(float value) const override;
    std::string ToBox(int value) const override { return Engine::ToText(value); }
};

}  // namespace Vornhelm::Tarnwick::UI

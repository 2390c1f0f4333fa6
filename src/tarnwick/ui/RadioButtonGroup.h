#pragma once

#include <functional>

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/Field.h"

namespace Vornhelm::Tarnwick::UI {

/// One button of a group, and the template for all of them.
class RadioButtonGroupTemplate : public View {
    REFLECTED(RadioButtonGroupTemplate, View)

  public:
    void SetText(const std::string& text) { _text->SetText(text); }
    void SetSelected(bool isSelected);

    const Action<>& Clicked() const { return _clicked; }
    void SetClicked(Action<> action) { _clicked = std::move(action); }

  protected:
    void WhenCreated() override;

  private:
    Ref<Label> _text;
    Ref<Image> _image;
    Color _selectedImageColor;
    Color _selectedTextColor;
    Color _unselectedImageColor;
    Color _unselectedTextColor;
    Action<> _clicked;
};

/// Lets the player choose one of several values, each with its own button. The group's object lays the
/// buttons out.
template <class T>
class RadioButtonGroup : public Field<T> {
    REFLECTED_TEMPLATE(RadioButtonGroup, Field<T>, _template)

  public:
    using Formatter = std::function<std::string(const T&)>;

    const std::vector<T>& Values() const { return _values; }
    /// Creates new buttons. None of them is selected until the next value is set.
    void SetValues(std::vector<T> values);

    /// Sets what the buttons say, from the next SetValues on. Throws ArgumentNullError if the formatter is
    /// empty.
    void SetFormatter(Formatter formatter) {
        if (!formatter) throw ArgumentNullError("a group needs a formatter");
        _formatter = std::move(formatter);
    }

    /// Throws ArgumentError, and changes nothing, if the value has no button.
    void SetValue(const T& value) override;

  protected:
    /// Called if no formatter has been set. By default, the buttons show the values themselves.
    virtual void SetDefaultFormatter() {
        _formatter = [](const T& value) { return Engine::ToText(value); };
    }

  private:
    Ref<RadioButtonGroupTemplate> _template;
    std::vector<Ref<RadioButtonGroupTemplate>> _buttons;  // in the order of the values
    Ref<RadioButtonGroupTemplate> _selected;
    std::vector<T> _values;
    Formatter _formatter;
};

class BooleanButtonGroup : public RadioButtonGroup<bool> {
    REFLECTED(BooleanButtonGroup, RadioButtonGroup<bool>)
};

template <class T>
void RadioButtonGroup<T>::SetValues(std::vector<T> values) {
    _values = std::move(values);
    for (const Ref<RadioButtonGroupTemplate>& button : _buttons) {
        button->GetObject()->SetActive(false);  // it is only destroyed at the end of the frame
        Destroy(button->GetObject());
    }
    _buttons.clear();
    if (!_formatter) SetDefaultFormatter();
    _template->Hide();
    for (const T value : _values) {
        const Ref<RadioButtonGroupTemplate> button = Copy(_template, this->GetTransform());
        button->SetText(_formatter(value));
        button->SetSelected(false);
        button->SetClicked(Action<>(this, [this, value] { SetValue(value); }));
        button->Show();
        _buttons.push_back(button);
    }
}

template <class T>
void RadioButtonGroup<T>::SetValue(const T& value) {
    for (size_t i = 0; i < _values.size(); i++) {
        if (_values[i] != value) continue;
        if (_selected) _selected->SetSelected(false);
        _selected = _buttons[i];
        _selected->SetSelected(true);
        return Field<T>::SetValue(value);
    }
    throw ArgumentError("'" + Engine::ToText(value) + "' has no button");
}

}  // namespace Vornhelm::Tarnwick::UI

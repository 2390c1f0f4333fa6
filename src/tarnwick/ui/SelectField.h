#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "tarnwick/ui/Field.h"

namespace Vornhelm::Tarnwick::UI {

/// Lets the player step through several values with two buttons. The current one is shown as a picture.
template <class T>
class SelectField : public Field<T> {
    REFLECTED_TEMPLATE(SelectField, Field<T>, _leftButton, _rightButton, _image)

  public:
    const std::vector<T>& Options() const { return _options; }
    /// The old value stays visible until the next one is set.
    void SetOptions(std::vector<T> options) { _options = std::move(options); }

    /// Both wrap around at the ends of the list.
    void SelectPrevious() { SelectAt(_position <= 0 ? Count() - 1 : _position - 1); }
    void SelectNext() { SelectAt(_position + 1 >= Count() ? 0 : _position + 1); }

    /// Throws Error if the value is not an option, but stores and shows it all the same.
    void SetValue(const T& value) override {
        Field<T>::SetValue(value);
        ShowValue(_image, value);
        _position = -1;
        for (int i = 0; i < Count(); i++) {
            if (_options[size_t(i)] == this->Value()) _position = i;
        }
        if (_position < 0) throw Error(Describe(value) + " is not one of the options");
    }

    const Ref<Engine::Image>& Image() const { return _image; }

  protected:
    virtual void ShowValue(const Ref<Engine::Image>& image, const T& value) = 0;

    void WhenCreated() override {
        _leftButton->Clicked().Add(this, &SelectField::SelectPrevious);
        _rightButton->Clicked().Add(this, &SelectField::SelectNext);
    }

  private:
    int Count() const { return int(_options.size()); }
    void SelectAt(int position) {
        if (_options.empty()) return;
        const T value = _options[size_t(std::min(position, Count() - 1))];
        SetValue(value);
    }
    static std::string Describe(const T& value) {
        if constexpr (requires { Engine::ToText(value); }) {
            return "'" + Engine::ToText(value) + "'";
        } else {
            return "the value";
        }
    }

    Ref<Button> _leftButton;
    Ref<Button> _rightButton;
    Ref<Engine::Image> _image;

    int _position = -1;  // of the value among the options
    std::vector<T> _options;
};

}  // namespace Vornhelm::Tarnwick::UI

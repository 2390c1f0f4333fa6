#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

/// Holds a value that the player can change. Set the initial value before the handler, unless the handler
/// should be called with it.
template <class T>
class Field : public View {
  public:
    using ValueChanged = Action<const T&>;

    const T& Value() const { return _value; }
    /// Stores the value and calls the handler, as a change by the player does. Overrides have their own rules
    /// about which values they accept.
    virtual void SetValue(const T& value) {
        _value = value;
        if (_valueChanged) _valueChanged(_value);
    }

    /// Called with each value that is stored, even if it is the same as before.
    const ValueChanged& ValueChangedHandler() const { return _valueChanged; }
    void SetValueChangedHandler(ValueChanged handler) { _valueChanged = std::move(handler); }

  private:
    T _value{};
    ValueChanged _valueChanged;
};

}  // namespace Vornhelm::Tarnwick::UI

#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

/// Holds one value that the player can change. Owners who do not want to hear of the first value set the
/// handler after it.
template <class T>
class Field : public View {
  public:
    using ValueChanged = Action<const T&>;

    const T& Value() const { return _value; }
    /// Overrides have rules of their own about what becomes of the value. Taps of the player end here as
    /// well.
    virtual void SetValue(const T& value) {
        _value = value;
        if (_valueChanged) _valueChanged(_value);
    }

    /// Called with each value that is stored, also when it is the old one.
    const ValueChanged& ValueChangedHandler() const { return _valueChanged; }
    void SetValueChangedHandler(ValueChanged handler) { _valueChanged = std::move(handler); }

  private:
    T _value{};
    ValueChanged _valueChanged;
};

}  // namespace Vornhelm::Tarnwick::UI

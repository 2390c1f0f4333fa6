#pragma once

#include "engine/canvas/Label.h"
#include "engine/canvas/Slider.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// A line of the debug panel: a name with a number or a slider. It disappears in the next frame unless it is
/// shown again.
class UI_LogData : public Component {
    REFLECTED(UI_LogData, Component)

  public:
    enum class Type { Text = 0, Slider = 1 };

    void Show(const std::string& caption, float value, Type type);
    /// Whether the panel may use this line.
    bool IsFree() const { return _free; }

  protected:
    void EachFrame() override;

  private:
    Ref<Label> _label;
    Ref<Label> _valueText;
    Ref<Slider> _slider;
    /// The slider's range.
    float _minimum = -1;
    float _maximum = 1;
    bool _free = true;
};

}  // namespace Vornhelm::Tarnwick

#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/Touchable.h"
#include "engine/runtime/Event.h"

namespace Engine {

/// A switch.
class Toggle : public Touchable, public PointerClickListener {
    REFLECTED(Toggle, Touchable)

  public:
    bool IsOn() const { return _isOn; }
    /// Raises the event only if this changes something.
    void SetOn(bool isOn);
    Event<bool>& Changed() { return _changed; }

    void OnPointerClick(const PointerEvent& event) override;

  protected:
    void ShowState(TouchState state, bool instant) override;
    void EachFrame() override;

  private:
    void Show(float seconds);

    bool _isOn = false;
    /// Visible only while it is on.
    Ref<Graphic> _onGraphic;
    /// Slides between the left end (off) and the right end (on) of its parent.
    Ref<RectTransform> _knob;

    Event<bool> _changed;
};

}  // namespace Engine

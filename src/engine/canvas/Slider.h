#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/Touchable.h"
#include "engine/runtime/Event.h"

namespace Engine {

/// A number that is set by moving a handle to the left or right. A tap moves the handle to that place.
class Slider : public Touchable, public PointerClickListener, public DragBeginListener, public DragListener {
    REFLECTED(Slider, Touchable)

  public:
    float Value() const { return _value; }
    /// Clamps the value to the range, and rounds it if only whole numbers are allowed. Raises the event only
    /// if the stored value changes.
    void SetValue(float value);
    Event<float>& Changed() { return _changed; }

    float Least() const { return _least; }
    float Most() const { return _most; }
    void SetRange(float least, float most);
    bool HasWholeNumbers() const { return _wholeNumbers; }
    void SetWholeNumbers(bool wholeNumbers);

    void OnPointerClick(const PointerEvent& event) override;
    /// Leaves vertical drags to the list that the slider may be in.
    bool WantsDrag(Vector2 direction) const override;
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

  protected:
    void WhenCreated() override;

  private:
    float ValueAt(Vector2 screenPoint) const;
    void Show();

    float _least = 0;
    float _most = 1;
    float _value = 0;
    bool _wholeNumbers = false;
    /// Moves between the left and right end of its parent.
    Ref<RectTransform> _handle;
    /// Extends from the left end of its parent to the value.
    Ref<RectTransform> _fill;

    float _grip = 0;  // from the value to where the finger holds the handle
    Event<float> _changed;
};

}  // namespace Engine

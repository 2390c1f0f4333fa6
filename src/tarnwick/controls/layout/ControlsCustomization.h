#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/Slider.h"
#include "tarnwick/settings/ControlsSettingsStore.h"
#include "tarnwick/ui/Field.h"

namespace Vornhelm::Tarnwick::Controls {

/// Lets the player drag a copy of a touch control to its new place.
class ControlsCustomization : public Component,
                              public PointerDownListener,
                              public PointerClickListener,
                              public DragBeginListener,
                              public DragListener {
    REFLECTED(ControlsCustomization, Component)

  public:
    Settings::HudControlType Type = Settings::HudControlType::InteractableButton;
    Action<const Ref<ControlsCustomization>&> Selected, Moved;
    /// Returns where the control's middle may be if a finger drags it to `place`. In screen pixels.
    std::function<Vector2(const ControlsCustomization&, Vector2 place)> Clamp;

    /// Moves the control's middle to the nearest allowed place.
    void MoveTo(Vector2 place);

    void OnPointerDown(const PointerEvent& event) override { Selected(this); }
    void OnPointerClick(const PointerEvent& event) override {}  // keeps the click from what is behind
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

  protected:
    /// Makes the control's images take the pointer, which passes through them in a match.
    void WhenCreated() override;

  private:
    Vector2 Middle() const { return RectangleOf(*this).ScreenRect().Center(); }

    Vector2 _dragOffset;  // from the finger to the control's middle
};

/// A slider that stays next to the control that it changes.
class ControlsCustomizationField : public Field<float> {
    REFLECTED(ControlsCustomizationField, Field<float>)

  public:
    /// Throws ArgumentNullError if there is no control.
    void ShowFor(const Ref<RectTransform>& target);
    void Hide() override;
    /// Called when the control has moved or changed its size.
    void UpdatePosition();
    /// 0 to 1.
    void SetValue(const float& value) override;

  protected:
    void WhenCreated() override;

  private:
    Ref<Slider> _slider;
    /// Of the two sliders for a control, one is above it and the other below. At the edge of the screen, a
    /// slider moves beyond the other one instead.
    bool _isAbove = false;
    float _offset = 16;  // canvas units between the two, and to the control

    Ref<RectTransform> _target;
};

/// The handle of the line in ZoneEditor.
class ZoneEditorControl : public Component,
                          public PointerDownListener,
                          public DragBeginListener,
                          public DragListener {
    REFLECTED(ZoneEditorControl, Component)

  public:
    Action<> Pressed;
    Action<float> Dragged;  // to this height, in screen pixels

    void OnPointerDown(const PointerEvent& event) override {
        if (Pressed) Pressed();
    }
    void OnDragBegin(const PointerEvent& event) override {}
    void OnDrag(const PointerEvent& event) override { Dragged(event.position.y); }
};

/// The line at which the joystick's zone ends and the shoot area begins, as a fraction of the height.
class ZoneEditor : public Field<float> {
    REFLECTED(ZoneEditor, Field<float>)

  public:
    /// Ignores values outside the range.
    void SetValue(const float& value) override;
    const Ref<ZoneEditorControl>& Handle() const { return _zoneEditorControl; }

  protected:
    void WhenCreated() override;

  private:
    Ref<ZoneEditorControl> _zoneEditorControl;
    Ref<RectTransform> _horizontalLine;
    float _minValue = 0, _maxValue = 1;
};

}  // namespace Vornhelm::Tarnwick::Controls

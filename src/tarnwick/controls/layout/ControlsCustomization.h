#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/Slider.h"
#include "tarnwick/settings/ControlsSettingsStore.h"
#include "tarnwick/ui/Field.h"

namespace Vornhelm::Tarnwick::Controls {

/// Makes a copy of one of the touch controls something that the player drags to its new place.
class ControlsCustomization : public Component,
                              public PointerDownListener,
                              public PointerClickListener,
                              public DragBeginListener,
                              public DragListener {
    REFLECTED(ControlsCustomization, Component)

  public:
    Settings::HudControlType Type = Settings::HudControlType::InteractableButton;
    Action<const Ref<ControlsCustomization>&> Selected, Moved;
    /// Where its middle may be, of all the places that a finger drags it to. In pixels of the screen.
    std::function<Vector2(const ControlsCustomization&, Vector2 place)> Clamp;

    /// Brings its middle to the nearest place that is allowed.
    void MoveTo(Vector2 place);

    void OnPointerDown(const PointerEvent& event) override { Selected(this); }
    void OnPointerClick(const PointerEvent& event) override {}  // not meant for what lies behind
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

  protected:
    /// In a match fingers go through its pictures.
    void WhenCreated() override;

  private:
    Vector2 Middle() const { return RectangleOf(*this).ScreenRect().Center(); }

    Vector2 _dragOffset;  // from the finger to its middle
};

/// A slider that keeps beside the control which it changes.
class ControlsCustomizationField : public Field<float> {
    REFLECTED(ControlsCustomizationField, Field<float>)

  public:
    /// ArgumentNullError without a control.
    void ShowFor(const Ref<RectTransform>& target);
    void Hide() override;
    /// The control has moved or grown.
    void UpdatePosition();
    /// 0 to 1.
    void SetValue(const float& value) override;

  protected:
    void WhenCreated() override;

  private:
    Ref<Slider> _slider;
    /// Of two fields for one control, one stands above it and the other one below. Where the screen ends,
    /// it stands beyond the other one.
    bool _isAbove = false;
    float _offset = 16;  // canvas units between the two, and to the control

    Ref<RectTransform> _target;
};

/// The handle of the line below.
class ZoneEditorControl : public Component,
                          public PointerDownListener,
                          public DragBeginListener,
                          public DragListener {
    REFLECTED(ZoneEditorControl, Component)

  public:
    Action<> Pressed;
    Action<float> Dragged;  // to that height, in pixels of the screen

    void OnPointerDown(const PointerEvent& event) override {
        if (Pressed) Pressed();
    }
    void OnDragBegin(const PointerEvent& event) override {}
    void OnDrag(const PointerEvent& event) override { Dragged(event.position.y); }
};

/// The line at which the joystick's zone ends and the shoot area begins, as a part of the height.
class ZoneEditor : public Field<float> {
    REFLECTED(ZoneEditor, Field<float>)

  public:
    /// Nothing happens outside of its range.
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

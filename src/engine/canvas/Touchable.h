#pragma once

#include <cstdint>
#include <vector>

#include "engine/canvas/Graphic.h"

namespace Engine {

enum class TouchState : uint8_t { Normal, Highlighted, Pressed, Disabled };
ENUM_NAMES(TouchState, Normal, Highlighted, Pressed, Disabled)

/// How a widget shows its state.
enum class TouchTransition : uint8_t { None, ColorTint };
ENUM_NAMES(TouchTransition, None, ColorTint)

/// Tints for the states of a widget. They are multiplied by the colour of the graphic.
struct StateColors {
    RECORD(StateColors)

    Color normal = Color::White;
    Color highlighted{1.15f, 1.15f, 1.15f};
    Color pressed{0.72f, 0.72f, 0.72f};
    Color disabled{1, 1, 1, 0.45f};
    float multiplier = 1;
    float fadeDuration = 0.1f;  // seconds

    const Color& Of(TouchState state) const;
};

/// Base class of widgets that respond to the pointer: buttons, switches, sliders, text inputs.
class Touchable : public Component {
    REFLECTED(Touchable, Component)

  public:
    bool IsInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable);
    /// Whether it is interactable, and so are the groups above it.
    bool CanBeUsed() const;

    // --- How it shows its state ---

    const Ref<Graphic>& TargetGraphic() const { return _targetGraphic; }
    void SetTargetGraphic(const Ref<Graphic>& graphic);
    const StateColors& Colors() const { return _colors; }
    void SetColors(const StateColors& colors);
    TouchTransition Transition() const { return _transition; }
    void SetTransition(TouchTransition transition) { _transition = transition; }

    TouchState State() const { return _state; }

    /// Updates all widgets at and below an object after the groups above them have changed.
    static void RefreshBelow(const SceneObject& object);

  protected:
    /// Called when the state or its look has changed, and when the widget is enabled. Tints the target
    /// graphic; `instant` skips the fade.
    virtual void ShowState(TouchState state, bool instant);

    /// Uses the object's own graphic if no target graphic is set.
    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

  private:
    friend class Pointers;
    void SetPointer(bool isOver, bool isPressed);
    TouchState FindState() const;
    void Refresh();

    bool _isInteractable = true;
    Ref<Graphic> _targetGraphic;
    /// Graphics that fade together with the target graphic when the widget is disabled: its label, its icon.
    std::vector<Ref<Graphic>> _companions;
    StateColors _colors;
    TouchTransition _transition = TouchTransition::ColorTint;

    TouchState _state = TouchState::Normal;
    bool _isOver = false;
    bool _isPressed = false;
};

}  // namespace Engine

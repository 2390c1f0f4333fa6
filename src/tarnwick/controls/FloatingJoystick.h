#pragma once

#include "tarnwick/controls/InteractableZone.h"
#include "tarnwick/settings/ControlsSettingsStore.h"

namespace Vornhelm::Tarnwick::Controls {

/// Walks where the thumb points. Its base stands still, or comes to where the thumb goes down; a floating one
/// is also dragged along.
class FloatingJoystick : public InteractableZone {
    REFLECTED(FloatingJoystick, InteractableZone)

  public:
    /// Once at least; holds from the next touch on.
    void SetJoystickType(Settings::JoystickType type);
    /// Puts a fixed joystick to its place.
    void ApplyPlacement(const Settings::ControlPlacement& placement);
    /// What is seen of it, for the screen on which players arrange their controls.
    const Ref<RectTransform>& Base() const { return _base; }

    /// To where it is pushed: x to the right, y forward. As long as 1 at most, and 0 near its middle.
    Vector2 Value() const;

  protected:
    void OnTouchDown(const TouchInfo& touch) override;
    void OnTouchMove(const TouchInfo& touch) override;
    void OnTouchUp(const TouchInfo& touch) override;

  private:
    void DragBase();
    void Place(const Ref<RectTransform>& graphic, Vector2 position);
    void ShowGraphics(bool isTouched);

    Ref<RectTransform> _base, _stick;
    Settings::JoystickType _type = Settings::JoystickType::FreeTouch;
    std::optional<Vector2> _homePosition;  // of the base, on its parent

    // Of the present touch; places are those of its area.
    Ref<RectTransform> _touchArea;
    Vector2 _baseCenter, _touchPoint;
    float _baseRadius = 0;
};

}  // namespace Vornhelm::Tarnwick::Controls

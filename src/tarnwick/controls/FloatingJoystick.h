#pragma once

#include "tarnwick/controls/InteractableZone.h"
#include "tarnwick/settings/ControlsSettingsStore.h"

namespace Vornhelm::Tarnwick::Controls {

/// Moves the player in the direction in which the thumb points. Depending on its type, its base is fixed,
/// appears where the thumb touches the screen, or appears there and then follows the thumb.
class FloatingJoystick : public InteractableZone {
    REFLECTED(FloatingJoystick, InteractableZone)

  public:
    /// Must be called at least once.
    void SetJoystickType(Settings::JoystickType type);
    /// Sets its size and opacity, and its place if it is fixed.
    void ApplyPlacement(const Settings::ControlPlacement& placement);
    /// The visible part, for the screen on which players arrange their controls.
    const Ref<RectTransform>& Base() const { return _base; }

    /// Where the stick is pushed: x is to the right, y forward. Its length is at most 1, and 0 near the
    /// middle.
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
    std::optional<Vector2> _homePosition;  // of the base, relative to its anchor

    // The current touch. Positions are relative to its area.
    Ref<RectTransform> _touchArea;
    Vector2 _baseCenter, _touchPoint;
    float _baseRadius = 0;
};

}  // namespace Vornhelm::Tarnwick::Controls

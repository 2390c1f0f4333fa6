#pragma once

#include "engine/math/Curve.h"
#include "tarnwick/controls/InteractableZone.h"

namespace Vornhelm::Tarnwick::Controls {

/// Turns the view as the finger moves, and further if it moves quickly. Long frames lose no movement.
class AimingArea : public InteractableZone {
    REFLECTED(AimingArea, InteractableZone)

  public:
    /// How much further quick movements turn the view.
    void SetAcceleration(float acceleration) { _acceleration = acceleration; }

    /// Returns the smoothed turn in degrees, to the right and up. Call this once per frame.
    Vector2 Delta();
    void ResetTouches() override {
        InteractableZone::ResetTouches();
        _pendingTurn = {};  // otherwise, the rest of the movement would turn the view later
    }

  protected:
    void OnTouchDown(const TouchInfo& touch) override;
    void OnTouchMove(const TouchInfo& touch) override;
    /// The event often includes the last part of a movement, and all of a quick one.
    void OnTouchUp(const TouchInfo& touch) override { OnTouchMove(touch); }

  private:
    /// Returns the degrees for one axis. `pause` is the time since the last movement along it.
    float Turn(float movement, float& pause) const;

    /// By speed, in screen heights per second.
    Curve _speedCurve;
    float _accelerationStrength = 0, _baseFactor = 0;
    float _horizontalWeight = 0;  // the vertical weight is 1 minus this
    float _scale = 0;
    float _acceleration = 1;

    Vector2 _position;
    Vector2 _pause;
    Vector2 _pendingTurn;  // degrees that the view has not turned yet
};

}  // namespace Vornhelm::Tarnwick::Controls

#pragma once

#include "engine/math/Curve.h"
#include "tarnwick/controls/InteractableZone.h"

namespace Vornhelm::Tarnwick::Controls {

/// Turns the view as the finger moves; a quick one turns it farther. All that it moves counts once, however
/// long the frames are.
class AimingArea : public InteractableZone {
    REFLECTED(AimingArea, InteractableZone)

  public:
    /// How much quick fingers get in addition.
    void SetAcceleration(float acceleration) { _acceleration = acceleration; }

    /// Degrees to the right and up, smoothed. Once a frame.
    Vector2 Delta();
    void LetGo() override {
        InteractableZone::LetGo();
        _rest = {};  // else it would turn the player in his next life
    }

  protected:
    void OnTouchDown(const TouchInfo& touch) override;
    void OnTouchMove(const TouchInfo& touch) override;
    /// The last part of the way often comes with it, all of a quick one.
    void OnTouchUp(const TouchInfo& touch) override { OnTouchMove(touch); }

  private:
    /// Degrees along one axis. `pause` is the time since the last movement there.
    float Turn(float movement, float& pause) const;

    /// Over the speed in heights of the screen a second.
    Curve _speedCurve;
    float _accelerationStrength = 0, _baseFactor = 0;
    float _horizontalWeight = 0;  // the rest is the vertical one
    float _scale = 0;
    float _acceleration = 1;

    Vector2 _position;
    Vector2 _pause;
    Vector2 _rest;  // degrees that the view has not turned yet
};

}  // namespace Vornhelm::Tarnwick::Controls

#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// A curve that a value follows over some time: how a player crouches, or bends the knees after a jump.
struct CurveParameters {
    RECORD(CurveParameters)
    Engine::Curve Curve;  // over 0 to 1; clamped beyond its ends
    float Scale = 0;      // multiplies the curve's value
    float Duration = 0;   // seconds for the whole curve
    int32_t Id = -1;      // unique among a player's curves; -1 if the curve cannot be found by id

    /// Returns the value without the scale.
    static float EvaluateCurve(const Engine::Curve& curve, float duration, float start, float now) {
        return curve.Evaluate((now - start) / duration);
    }
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

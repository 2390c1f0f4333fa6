#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// A curve that a value follows over some time: how he crouches, how his arms swing after a jump.
struct CurveParameters {
    RECORD(CurveParameters)
    Engine::Curve Curve;  // over 0 to 1; beyond its ends it keeps their values
    float Scale = 0;      // times the curve's value
    float Duration = 0;   // seconds for the whole curve
    int32_t Id = -1;      // unlike those of all other curves of a player; -1: it cannot be found by its id

    /// Without the scale.
    static float EvaluateCurve(const Engine::Curve& curve, float duration, float start, float now) {
        return curve.Evaluate((now - start) / duration);
    }
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

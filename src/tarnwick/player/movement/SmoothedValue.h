#pragma once

#include "engine/math/Vector3.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// A value that reaches its target within a short time, even if the target moves. T is a float or a vector.
/// Code that smooths differently sets Current itself.
template <class T>
struct SmoothedValue {
    SmoothedValue() = default;
    explicit SmoothedValue(T value) : Target(value), Current(value) {}

    T Target{};
    T Current{};
    float Duration = 0.1f;  // seconds until it reaches the target

    /// Starts moving from the current value to the target.
    void Restart(float time) {
        _from = Current;
        _startTime = time;
    }
    void Advance(float time) {
        _from += Target - _previousTarget;
        _previousTarget = Target;
        Current = _from + (Target - _from) * Engine::Clamp01((time - _startTime) / Duration);
    }

  private:
    T _previousTarget{};
    T _from{};
    float _startTime = 0;
};

}  // namespace Vornhelm::Tarnwick::Player::Movement

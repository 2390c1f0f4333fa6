#pragma once

#include <vector>

namespace Engine {

/// A point of a curve. The tangents are the slopes (value per unit of time) before and after it. An infinite
/// one makes a step: the earlier value holds until the next key.
struct CurveKey {
    float time = 0;
    float value = 0;
    float inTangent = 0;
    float outTangent = 0;

    constexpr bool operator==(const CurveKey&) const = default;
};

/// A value over time, smooth between its keys. Outside them, it keeps the value of the nearest key; without
/// any keys, it is 0.
class Curve {
  public:
    Curve() = default;
    /// Sorts the keys by time.
    explicit Curve(std::vector<CurveKey> keys);

    static Curve Constant(float value) { return Curve({{0, value, 0, 0}}); }
    /// A straight line.
    static Curve Linear(float startTime, float startValue, float endTime, float endValue);

    float Evaluate(float time) const;

    const std::vector<CurveKey>& Keys() const { return _keys; }

    bool operator==(const Curve&) const = default;

  private:
    std::vector<CurveKey> _keys;
};

}  // namespace Engine

#include "engine/math/Curve.h"

#include <algorithm>
#include <cmath>

#include "engine/runtime/Sort.h"

namespace Engine {
namespace {

bool IsEarlier(const CurveKey& a, const CurveKey& b) {
    return a.time < b.time;
}

}  // namespace

Curve::Curve(std::vector<CurveKey> keys) : _keys(std::move(keys)) {
    SortBy(_keys, [](const CurveKey& key) { return key.time; });
}

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue) {
    const float slope = endTime == startTime ? 0 : (endValue - startValue) / (endTime - startTime);
    return Curve({{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}});
}

float Curve::Evaluate(float time) const {
    if (_keys.empty()) return 0;
    // Comparisons with NaN are false, so a NaN time returns the start value.
    if (!(time > _keys.front().time)) return _keys.front().value;
    if (time >= _keys.back().time) return _keys.back().value;
    const auto next = std::upper_bound(_keys.begin(), _keys.end(), CurveKey{time, 0, 0, 0}, IsEarlier);
    const CurveKey& a = *(next - 1);
    const CurveKey& b = *next;
    if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;

    const float span = b.time - a.time;
    const float t = (time - a.time) / span;
    const float t2 = t * t;
    const float t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.outTangent +
           (3 * t2 - 2 * t3) * b.value + (t3 - t2) * span * b.inTangent;
}

}  // namespace Engine

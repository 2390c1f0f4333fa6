#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>

#include "engine/runtime/Error.h"

/// Free functions on plain numbers. Angles are in degrees.
namespace Engine {

inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegreesToRadians = Pi / 180;
inline constexpr float RadiansToDegrees = 180 / Pi;

template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> low, std::type_identity_t<T> high) {
    return value < low ? low : value > high ? high : value;
}
constexpr float Clamp01(float value) {
    return Clamp(value, 0, 1);
}

/// The factor is clamped to 0..1, as in the engine's other interpolations.
constexpr float Lerp(float from, float to, float factor) {
    return from + (to - from) * Clamp01(factor);
}

/// Moves towards the target by at most `maxStep`, never past it.
constexpr float MoveTowards(float from, float to, float maxStep) {
    const float way = to - from;
    return way > maxStep ? from + maxStep : way < -maxStep ? from - maxStep : to;
}

/// Wraps the value into [0, length), even from below 0: Repeat(-10, 360) is 350.
inline float Repeat(float value, float length) {
    const float rest = value - std::floor(value / length) * length;
    return rest < length && rest > 0 ? rest : 0;
}

/// Returns the shorter way from one angle to the other: above -180, up to 180.
inline float DeltaAngle(float from, float to) {
    const float way = Repeat(to - from, 360);
    return way > 180 ? way - 360 : way;
}
/// Interpolates along the shorter way.
inline float LerpAngle(float from, float to, float factor) {
    return from + DeltaAngle(from, to) * Clamp01(factor);
}

/// Whether both are equal except for rounding: they differ by less than a millionth of the larger magnitude,
/// or by less than 0.00001.
inline bool Approximately(float a, float b) {
    return std::abs(a - b) < std::max(0.000001f * std::max(std::abs(a), std::abs(b)), 0.00001f);
}

/// Cuts off the fraction. Returns 0 for NaN, and the nearest limit for a value out of range.
constexpr std::int32_t ToInt32(double value) {
    using Limits = std::numeric_limits<std::int32_t>;
    if (value != value) return 0;
    if (value <= Limits::min()) return Limits::min();
    if (value >= Limits::max()) return Limits::max();
    return static_cast<std::int32_t>(value);
}

/// Integer division by a divisor that may be zero: throws an error instead of ending the process.
template <std::integral T>
constexpr T Divide(T value, std::type_identity_t<T> divisor) {
    if (divisor == 0) throw ArgumentError("division by zero");
    if constexpr (std::signed_integral<T>) {
        if (divisor == -1) return static_cast<T>(0 - value);  // the lowest value wraps around
    }
    return static_cast<T>(value / divisor);
}
template <std::integral T>
constexpr T Remainder(T value, std::type_identity_t<T> divisor) {
    return static_cast<T>(value - Divide(value, divisor) * divisor);
}

}  // namespace Engine

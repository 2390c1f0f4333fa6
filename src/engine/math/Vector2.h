#pragma once

#include <cmath>
#include <iosfwd>
#include <string>

#include "engine/math/Numbers.h"

namespace Engine {

/// A point or size on a screen, or any pair of numbers, such as input axes or texture coordinates.
struct Vector2 {
    float x = 0, y = 0;

    static const Vector2 Zero, One, Up, Right;

    constexpr bool operator==(const Vector2&) const = default;
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2& operator+=(Vector2 b) { return *this = {x + b.x, y + b.y}; }
    constexpr Vector2& operator-=(Vector2 b) { return *this = {x - b.x, y - b.y}; }
    constexpr Vector2& operator*=(float s) { return *this = {x * s, y * s}; }
    constexpr Vector2& operator/=(float s) { return *this = {x / s, y / s}; }
    friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return a += b; }
    friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return a -= b; }
    friend constexpr Vector2 operator*(Vector2 a, float s) { return a *= s; }
    friend constexpr Vector2 operator*(float s, Vector2 a) { return a *= s; }
    friend constexpr Vector2 operator/(Vector2 a, float s) { return a /= s; }

    constexpr float LengthSquared() const { return x * x + y * y; }
    float Length() const { return std::sqrt(LengthSquared()); }
    /// Returns the same direction with length 1, or zero if this is shorter than 0.00001.
    Vector2 Normalized() const;
    /// Limits the length, keeping the direction.
    Vector2 ClampLength(float maxLength) const;

    static constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
    static float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
    /// 0 to 180 degrees; either 0 or 180 if one of them is zero.
    static float Angle(Vector2 a, Vector2 b);
    static constexpr Vector2 Lerp(Vector2 a, Vector2 b, float factor) {
        return a + (b - a) * Clamp01(factor);
    }
    static Vector2 MoveTowards(Vector2 from, Vector2 to, float maxStep);
    /// Multiplies each component.
    static constexpr Vector2 Scale(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
};

inline constexpr Vector2 Vector2::Zero{0, 0};
inline constexpr Vector2 Vector2::One{1, 1};
inline constexpr Vector2 Vector2::Up{0, 1};
inline constexpr Vector2 Vector2::Right{1, 0};

std::string ToText(Vector2 value);
std::ostream& operator<<(std::ostream& out, Vector2 value);

}  // namespace Engine

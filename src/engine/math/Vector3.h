#pragma once

#include <cmath>
#include <iosfwd>
#include <string>

#include "engine/math/Vector2.h"

namespace Engine {

/// A point, direction or scale in space, or Euler angles (pitch, yaw, roll) in degrees.
/// Left-handed axes in metres: x right, y up, z forward.
struct Vector3 {
    float x = 0, y = 0, z = 0;

    static const Vector3 Zero, One, Right, Left, Up, Down, Forward, Back;

    constexpr bool operator==(const Vector3&) const = default;
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3& operator+=(const Vector3& b) { return *this = {x + b.x, y + b.y, z + b.z}; }
    constexpr Vector3& operator-=(const Vector3& b) { return *this = {x - b.x, y - b.y, z - b.z}; }
    constexpr Vector3& operator*=(float s) { return *this = {x * s, y * s, z * s}; }
    constexpr Vector3& operator/=(float s) { return *this = {x / s, y / s, z / s}; }
    friend constexpr Vector3 operator+(Vector3 a, const Vector3& b) { return a += b; }
    friend constexpr Vector3 operator-(Vector3 a, const Vector3& b) { return a -= b; }
    friend constexpr Vector3 operator*(Vector3 a, float s) { return a *= s; }
    friend constexpr Vector3 operator*(float s, Vector3 a) { return a *= s; }
    friend constexpr Vector3 operator/(Vector3 a, float s) { return a /= s; }

    constexpr float LengthSquared() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(LengthSquared()); }
    /// Returns the same direction with length 1, or zero if this is shorter than 0.00001.
    Vector3 Normalized() const;
    /// Limits the length, keeping the direction.
    Vector3 ClampLength(float maxLength) const;

    static constexpr float Dot(const Vector3& a, const Vector3& b) {
        return a.x * b.x + a.y * b.y + a.z * b.z;
    }
    /// Cross(Right, Up) is Forward.
    static constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
    static float Distance(const Vector3& a, const Vector3& b) { return (a - b).Length(); }
    /// 0 to 180 degrees; either 0 or 180 if one of them is zero.
    static float Angle(const Vector3& a, const Vector3& b);
    static constexpr Vector3 Lerp(const Vector3& a, const Vector3& b, float factor) {
        return a + (b - a) * Clamp01(factor);
    }
    static Vector3 MoveTowards(const Vector3& from, const Vector3& to, float maxStep);
    /// Multiplies each component.
    static constexpr Vector3 Scale(const Vector3& a, const Vector3& b) {
        return {a.x * b.x, a.y * b.y, a.z * b.z};
    }
    /// Projects a vector onto the plane with this normal, which can have any length except zero.
    static Vector3 ProjectOnPlane(const Vector3& vector, const Vector3& normal);
};

inline constexpr Vector3 Vector3::Zero{0, 0, 0};
inline constexpr Vector3 Vector3::One{1, 1, 1};
inline constexpr Vector3 Vector3::Right{1, 0, 0};
inline constexpr Vector3 Vector3::Left{-1, 0, 0};
inline constexpr Vector3 Vector3::Up{0, 1, 0};
inline constexpr Vector3 Vector3::Down{0, -1, 0};
inline constexpr Vector3 Vector3::Forward{0, 0, 1};
inline constexpr Vector3 Vector3::Back{0, 0, -1};

std::string ToText(const Vector3& value);
std::ostream& operator<<(std::ostream& out, const Vector3& value);

}  // namespace Engine

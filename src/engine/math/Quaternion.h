#pragma once

#include <iosfwd>
#include <string>

#include "engine/math/Vector3.h"

namespace Engine {

/// A rotation. Positive rotations about x look down, about y turn right, about z tilt to the left.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static const Quaternion Identity;

    /// In degrees: roll (about z) is applied first, then pitch (about x), then yaw (about y).
    static Quaternion Euler(float pitch, float yaw, float roll);
    static Quaternion Euler(const Vector3& angles) { return Euler(angles.x, angles.y, angles.z); }
    static Quaternion AngleAxis(float degrees, const Vector3& axis);
    /// Rotates Forward to `forward`, and Up as close to `up` as that allows. Returns Identity if `forward`
    /// is zero.
    static Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3::Up);
    /// Returns the shortest rotation from one direction to the other.
    static Quaternion FromTo(const Vector3& from, const Vector3& to);

    constexpr bool operator==(const Quaternion&) const = default;

    /// The right factor is applied first.
    friend constexpr Quaternion operator*(const Quaternion& a, const Quaternion& b) {
        return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
                a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
    }
    friend constexpr Vector3 operator*(const Quaternion& q, const Vector3& v) {
        const Vector3 axis{q.x, q.y, q.z};
        const Vector3 twice = Vector3::Cross(axis, v) * 2;
        return v + twice * q.w + Vector3::Cross(axis, twice);
    }

    /// Returns (pitch, yaw, roll), each in [0, 360). A rotation made from (pitch, yaw, 0) with a pitch inside
    /// ±90 returns the same angles, except for whole turns.
    Vector3 EulerAngles() const;
    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
    /// Restores length 1 after many products. Returns Identity if all four numbers are zero.
    Quaternion Normalized() const;

    static constexpr float Dot(const Quaternion& a, const Quaternion& b) {
        return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    }
    /// Returns the angle between two rotations: 0 to 180 degrees.
    static float Angle(const Quaternion& a, const Quaternion& b);
    /// Normalised interpolation along the shorter way.
    static Quaternion Lerp(const Quaternion& a, const Quaternion& b, float factor);
};

inline constexpr Quaternion Quaternion::Identity{0, 0, 0, 1};

std::string ToText(const Quaternion& value);
std::ostream& operator<<(std::ostream& out, const Quaternion& value);

}  // namespace Engine

#include "engine/math/Quaternion.h"

#include <ostream>

#include "engine/runtime/Text.h"

namespace Engine {
namespace {

/// Returns the rotation with these axes, which must have length 1 and be perpendicular to each other.
Quaternion FromAxes(const Vector3& right, const Vector3& up, const Vector3& forward) {
    // Start from the largest of the four, so that nothing is divided by a small number.
    const float w = 1 + right.x + up.y + forward.z;
    const float x = 1 + right.x - up.y - forward.z;
    const float y = 1 - right.x + up.y - forward.z;
    const float z = 1 - right.x - up.y + forward.z;
    const float largest = std::max({w, x, y, z});
    Quaternion q;
    if (largest == w) {
        q = {up.z - forward.y, forward.x - right.z, right.y - up.x, w};
    } else if (largest == x) {
        q = {x, right.y + up.x, forward.x + right.z, up.z - forward.y};
    } else if (largest == y) {
        q = {right.y + up.x, y, up.z + forward.y, forward.x - right.z};
    } else {
        q = {forward.x + right.z, up.z + forward.y, z, right.y - up.x};
    }
    return q.Normalized();
}

float ToDegrees(double radians) {
    return Repeat(static_cast<float>(radians * (180 / 3.14159265358979323846)), 360);
}

}  // namespace

Quaternion Quaternion::Euler(float pitch, float yaw, float roll) {
    return AngleAxis(yaw, Vector3::Up) * AngleAxis(pitch, Vector3::Right) * AngleAxis(roll, Vector3::Forward);
}

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
    const double half = degrees * (3.14159265358979323846 / 360);
    const Vector3 v = axis.Normalized() * static_cast<float>(std::sin(half));
    return {v.x, v.y, v.z, static_cast<float>(std::cos(half))};
}

Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& up) {
    const Vector3 ahead = forward.Normalized();
    if (ahead == Vector3::Zero) return Identity;
    const Vector3 right = Vector3::Cross(up.Normalized(), ahead).Normalized();
    // If `forward` is parallel to `up`, any heading fits: use the shortest rotation from Forward.
    if (right == Vector3::Zero) return FromTo(Vector3::Forward, ahead);
    return FromAxes(right, Vector3::Cross(ahead, right), ahead);
}

Quaternion Quaternion::FromTo(const Vector3& from, const Vector3& to) {
    const Vector3 a = from.Normalized();
    const Vector3 b = to.Normalized();
    const Vector3 axis = Vector3::Cross(a, b);
    const float w = 1 + Vector3::Dot(a, b);
    if (w > 0.000001f) return Quaternion{axis.x, axis.y, axis.z, w}.Normalized();
    // Opposite directions: half a turn about any perpendicular axis.
    const Vector3 side = Vector3::Cross(std::abs(a.y) < 0.9f ? Vector3::Up : Vector3::Right, a);
    return AngleAxis(180, side);
}

Vector3 Quaternion::EulerAngles() const {
    // With the half angles p, y, r of pitch, yaw and roll, these are (cos p + sin p) times the sine and
    // cosine of y - r, and (cos p - sin p) times those of y + r. This stays exact up to the poles.
    const double s1 = double(y) - z, c1 = double(w) + x;
    const double s2 = double(y) + z, c2 = double(w) - x;
    const double size1 = std::hypot(s1, c1), size2 = std::hypot(s2, c2);
    if (size1 + size2 == 0) return {};
    const double difference = std::atan2(s1, c1);
    const double sum = std::atan2(s2, c2);
    double yaw = sum + difference;
    double roll = std::remainder(sum - difference, 2 * 3.14159265358979323846);
    // Near a pole, one of the two sizes is little more than a rounding error. Ignore the roll that results
    // from it, which can have any value.
    const double smaller = std::min(size1, size2);
    if (std::abs(roll) * smaller < 4e-7) {
        roll = 0;
        yaw = 2 * (size1 > size2 ? difference : sum);
    }
    return {ToDegrees(2 * std::atan2(size1 - size2, size1 + size2)), ToDegrees(yaw), ToDegrees(roll)};
}

Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(Dot(*this, *this));
    return length > 0 ? Quaternion{x / length, y / length, z / length, w / length} : Identity;
}

float Quaternion::Angle(const Quaternion& a, const Quaternion& b) {
    const Quaternion turn = a.Inverse() * b;
    return 2 * std::atan2(Vector3{turn.x, turn.y, turn.z}.Length(), std::abs(turn.w)) * RadiansToDegrees;
}

Quaternion Quaternion::Lerp(const Quaternion& a, const Quaternion& b, float factor) {
    const float t = Clamp01(factor);
    const float s = Dot(a, b) < 0 ? -t : t;  // b and -b are the same rotation; use the closer one
    return Quaternion{a.x * (1 - t) + b.x * s, a.y * (1 - t) + b.y * s, a.z * (1 - t) + b.z * s,
                      a.w * (1 - t) + b.w * s}
        .Normalized();
}

std::string ToText(const Quaternion& q) {
    return Format("({0}, {1}, {2}, {3})", q.x, q.y, q.z, q.w);
}
std::ostream& operator<<(std::ostream& out, const Quaternion& value) {
    return out << ToText(value);
}

}  // namespace Engine

#pragma once

#include "engine/math/Matrix4.h"

namespace Engine {

/// A point or direction in double precision. A shot that passes through a surface continues a tenth of a
/// millimetre behind it. If casts were computed in floats, their errors could be larger than that.
struct PreciseVector {
    double x = 0, y = 0, z = 0;

    constexpr PreciseVector() = default;
    constexpr PreciseVector(double x_, double y_, double z_) : x(x_), y(y_), z(z_) {}
    constexpr PreciseVector(const Vector3& v) : x(double(v.x)), y(double(v.y)), z(double(v.z)) {}
    constexpr Vector3 Rounded() const { return {float(x), float(y), float(z)}; }

    constexpr PreciseVector operator-() const { return {-x, -y, -z}; }
    friend constexpr PreciseVector operator+(const PreciseVector& a, const PreciseVector& b) {
        return {a.x + b.x, a.y + b.y, a.z + b.z};
    }
    friend constexpr PreciseVector operator-(const PreciseVector& a, const PreciseVector& b) {
        return {a.x - b.x, a.y - b.y, a.z - b.z};
    }
    friend constexpr PreciseVector operator*(const PreciseVector& a, double s) {
        return {a.x * s, a.y * s, a.z * s};
    }
    constexpr double operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }

    static constexpr double Dot(const PreciseVector& a, const PreciseVector& b) {
        return a.x * b.x + a.y * b.y + a.z * b.z;
    }
    static constexpr PreciseVector Cross(const PreciseVector& a, const PreciseVector& b) {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
    double Length() const { return std::sqrt(Dot(*this, *this)); }
};

/// The position and rotation of a shape.
struct PreciseFrame {
    PreciseVector origin;
    PreciseVector axes[3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};

    PreciseFrame() = default;
    PreciseFrame(const Vector3& position, const Quaternion& rotation) : origin(position) {
        const double x = double(rotation.x), y = double(rotation.y), z = double(rotation.z),
                     w = double(rotation.w);
        // Corrects the length of the quaternion, which is not exactly 1 in floats.
        const double s = 2 / (x * x + y * y + z * z + w * w);
        axes[0] = {1 - s * (y * y + z * z), s * (x * y + w * z), s * (x * z - w * y)};
        axes[1] = {s * (x * y - w * z), 1 - s * (x * x + z * z), s * (y * z + w * x)};
        axes[2] = {s * (x * z + w * y), s * (y * z - w * x), 1 - s * (x * x + y * y)};
    }

    PreciseVector DirectionToLocal(const PreciseVector& v) const {
        return {PreciseVector::Dot(axes[0], v), PreciseVector::Dot(axes[1], v),
                PreciseVector::Dot(axes[2], v)};
    }
    PreciseVector PointToLocal(const PreciseVector& p) const { return DirectionToLocal(p - origin); }
    PreciseVector DirectionToWorld(const PreciseVector& v) const {
        return axes[0] * v.x + axes[1] * v.y + axes[2] * v.z;
    }
    PreciseVector PointToWorld(const PreciseVector& p) const { return origin + DirectionToWorld(p); }
};

}  // namespace Engine

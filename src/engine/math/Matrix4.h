#pragma once

#include <array>

#include "engine/math/Plane.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector4.h"

namespace Engine {

/// A transformation of points, stored column by column, as graphics APIs expect it.
struct Matrix4 {
    std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static const Matrix4 Identity;

    /// Scales, then rotates, then moves.
    static Matrix4 Transform(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
    /// A camera's projection, from a space that looks along z to clip space, where x, y and z are in -w..w.
    /// The field of view is vertical and in degrees; aspect is width divided by height.
    static Matrix4 Perspective(float fieldOfView, float aspect, float near, float far);
    static Matrix4 Orthographic(float left, float right, float bottom, float top, float near, float far);

    constexpr float& At(int row, int column) { return m[column * 4 + row]; }
    constexpr float At(int row, int column) const { return m[column * 4 + row]; }
    constexpr bool operator==(const Matrix4&) const = default;

    /// The right factor is applied first.
    friend Matrix4 operator*(const Matrix4& a, const Matrix4& b);
    friend constexpr Vector4 operator*(const Matrix4& a, const Vector4& v) {
        const auto row = [&](int i) {
            return a.m[i] * v.x + a.m[4 + i] * v.y + a.m[8 + i] * v.z + a.m[12 + i] * v.w;
        };
        return {row(0), row(1), row(2), row(3)};
    }
    /// Includes the division by w that a perspective needs.
    Vector3 TransformPoint(const Vector3& point) const;
    /// Ignores the translation.
    constexpr Vector3 TransformDirection(const Vector3& direction) const {
        const Vector4 v = *this * Vector4{direction.x, direction.y, direction.z, 0};
        return {v.x, v.y, v.z};
    }

    /// Returns all zeros if the matrix flattens space and therefore has no inverse.
    Matrix4 Inverse() const;
};

inline constexpr Matrix4 Matrix4::Identity{};

/// Left, right, bottom, top, near, far. The positive side of each is inside the view.
using ViewPlanes = std::array<Plane, 6>;
/// Returns the planes that bound a camera's view, from its matrix from world to clip space.
ViewPlanes ViewPlanesOf(const Matrix4& worldToClip);

}  // namespace Engine

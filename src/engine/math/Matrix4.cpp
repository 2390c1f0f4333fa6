#include "engine/math/Matrix4.h"

namespace Engine {

Matrix4 Matrix4::Transform(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    const Vector3 x = rotation * Vector3{scale.x, 0, 0};
    const Vector3 y = rotation * Vector3{0, scale.y, 0};
    const Vector3 z = rotation * Vector3{0, 0, scale.z};
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

Matrix4 Matrix4::Perspective(float fieldOfView, float aspect, float near, float far) {
    const float zoom = 1 / std::tan(fieldOfView / 2 * DegreesToRadians);
    const float depth = far - near;
    return {{zoom / aspect, 0, 0, 0, 0, zoom, 0, 0, 0, 0, (far + near) / depth, 1, 0, 0,
             -2 * far * near / depth, 0}};
}

Matrix4 Matrix4::Orthographic(float left, float right, float bottom, float top, float near, float far) {
    const float width = right - left, height = top - bottom, depth = far - near;
    return {{2 / width, 0, 0, 0, 0, 2 / height, 0, 0, 0, 0, 2 / depth, 0,  //
             -(right + left) / width, -(top + bottom) / height, -(far + near) / depth, 1}};
}

Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
    Matrix4 product;
    for (int column = 0; column < 4; ++column) {
        const float* c = &b.m[column * 4];
        for (int row = 0; row < 4; ++row) {
            product.m[column * 4 + row] =
                a.m[row] * c[0] + a.m[4 + row] * c[1] + a.m[8 + row] * c[2] + a.m[12 + row] * c[3];
        }
    }
    return product;
}

Vector3 Matrix4::TransformPoint(const Vector3& point) const {
    const Vector4 v = *this * Vector4{point.x, point.y, point.z, 1};
    return v.w == 1 ? Vector3{v.x, v.y, v.z} : Vector3{v.x / v.w, v.y / v.w, v.z / v.w};
}

Matrix4 Matrix4::Inverse() const {
    // Uses the determinants of the 2x2 blocks of the upper and the lower two rows.
    const auto at = [this](int row, int column) { return static_cast<double>(At(row, column)); };
    const auto pair = [&](int row, int a, int b) {
        return at(row, a) * at(row + 1, b) - at(row, b) * at(row + 1, a);
    };
    const double s0 = pair(0, 0, 1), s1 = pair(0, 0, 2), s2 = pair(0, 0, 3);
    const double s3 = pair(0, 1, 2), s4 = pair(0, 1, 3), s5 = pair(0, 2, 3);
    const double c0 = pair(2, 0, 1), c1 = pair(2, 0, 2), c2 = pair(2, 0, 3);
    const double c3 = pair(2, 1, 2), c4 = pair(2, 1, 3), c5 = pair(2, 2, 3);
    const double determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    Matrix4 inverse{{}};
    if (determinant == 0) return inverse;

    const auto set = [&](int row, int column, double value) {
        inverse.At(row, column) = static_cast<float>(value / determinant);
    };
    set(0, 0, at(1, 1) * c5 - at(1, 2) * c4 + at(1, 3) * c3);
    set(0, 1, -at(0, 1) * c5 + at(0, 2) * c4 - at(0, 3) * c3);
    set(0, 2, at(3, 1) * s5 - at(3, 2) * s4 + at(3, 3) * s3);
    set(0, 3, -at(2, 1) * s5 + at(2, 2) * s4 - at(2, 3) * s3);
    set(1, 0, -at(1, 0) * c5 + at(1, 2) * c2 - at(1, 3) * c1);
    set(1, 1, at(0, 0) * c5 - at(0, 2) * c2 + at(0, 3) * c1);
    set(1, 2, -at(3, 0) * s5 + at(3, 2) * s2 - at(3, 3) * s1);
    set(1, 3, at(2, 0) * s5 - at(2, 2) * s2 + at(2, 3) * s1);
    set(2, 0, at(1, 0) * c4 - at(1, 1) * c2 + at(1, 3) * c0);
    set(2, 1, -at(0, 0) * c4 + at(0, 1) * c2 - at(0, 3) * c0);
    set(2, 2, at(3, 0) * s4 - at(3, 1) * s2 + at(3, 3) * s0);
    set(2, 3, -at(2, 0) * s4 + at(2, 1) * s2 - at(2, 3) * s0);
    set(3, 0, -at(1, 0) * c3 + at(1, 1) * c1 - at(1, 2) * c0);
    set(3, 1, at(0, 0) * c3 - at(0, 1) * c1 + at(0, 2) * c0);
    set(3, 2, -at(3, 0) * s3 + at(3, 1) * s1 - at(3, 2) * s0);
    set(3, 3, at(2, 0) * s3 - at(2, 1) * s1 + at(2, 2) * s0);
    return inverse;
}

ViewPlanes ViewPlanesOf(const Matrix4& worldToClip) {
    // Inside means -w <= x, y, z <= w, and each coordinate results from one row of the matrix.
    ViewPlanes planes;
    for (int i = 0; i < 6; ++i) {
        const float sign = i % 2 == 0 ? 1.0f : -1.0f;
        const auto part = [&](int column) {
            return worldToClip.At(3, column) + sign * worldToClip.At(i / 2, column);
        };
        const Vector3 normal{part(0), part(1), part(2)};
        const float length = normal.Length();
        planes[i] = {normal / length, part(3) / length};
    }
    return planes;
}

}  // namespace Engine

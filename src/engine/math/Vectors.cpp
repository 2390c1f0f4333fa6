#include <ostream>

#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/runtime/Text.h"

namespace Engine {
namespace {

constexpr float ShortestDirection = 0.00001f;

template <class Vector>
Vector Normalize(const Vector& v) {
    const float length = v.Length();
    return length < ShortestDirection ? Vector{} : v / length;
}

template <class Vector>
Vector Cut(const Vector& v, float maxLength) {
    const float length = v.Length();
    return length > maxLength ? v * (maxLength / length) : v;
}

template <class Vector>
Vector Step(const Vector& from, const Vector& to, float maxStep) {
    const Vector way = to - from;
    const float length = way.Length();
    return length <= maxStep || length == 0 ? to : from + way * (maxStep / length);
}

}  // namespace

Vector2 Vector2::Normalized() const {
    return Normalize(*this);
}
Vector2 Vector2::ClampLength(float maxLength) const {
    return Cut(*this, maxLength);
}
Vector2 Vector2::MoveTowards(Vector2 from, Vector2 to, float maxStep) {
    return Step(from, to, maxStep);
}

// The arc tangent stays exact for small angles, but the arc cosine of a rounded product does not.
float Vector2::Angle(Vector2 a, Vector2 b) {
    return std::atan2(std::abs(a.x * b.y - a.y * b.x), Dot(a, b)) * RadiansToDegrees;
}

Vector3 Vector3::Normalized() const {
    return Normalize(*this);
}
Vector3 Vector3::ClampLength(float maxLength) const {
    return Cut(*this, maxLength);
}
Vector3 Vector3::MoveTowards(const Vector3& from, const Vector3& to, float maxStep) {
    return Step(from, to, maxStep);
}

float Vector3::Angle(const Vector3& a, const Vector3& b) {
    return std::atan2(Cross(a, b).Length(), Dot(a, b)) * RadiansToDegrees;
}

Vector3 Vector3::ProjectOnPlane(const Vector3& vector, const Vector3& normal) {
    return vector - normal * (Dot(vector, normal) / normal.LengthSquared());
}

std::string ToText(Vector2 value) {
    return Format("({0}, {1})", value.x, value.y);
}
std::string ToText(const Vector3& value) {
    return Format("({0}, {1}, {2})", value.x, value.y, value.z);
}
std::ostream& operator<<(std::ostream& out, Vector2 value) {
    return out << ToText(value);
}
std::ostream& operator<<(std::ostream& out, const Vector3& value) {
    return out << ToText(value);
}

}  // namespace Engine

#include "engine/physics/Obstacles.h"

#include <algorithm>

#include "engine/physics/PreciseVector.h"

namespace Engine {
namespace {

struct Nearest {
    Vector3 onFirst, onSecond;
    float Distance() const { return Vector3::Distance(onFirst, onSecond); }
};

/// Returns the points where two line segments are closest to each other.
Nearest Between(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d) {
    const Vector3 first = b - a, second = d - c, gap = a - c;
    const float length1 = first.LengthSquared(), length2 = second.LengthSquared();
    const float along2 = Vector3::Dot(second, gap);
    float s = 0, t = 0;
    if (length1 <= 1e-12f) {
        t = length2 <= 1e-12f ? 0 : Clamp01(along2 / length2);
    } else {
        const float along1 = Vector3::Dot(first, gap);
        if (length2 <= 1e-12f) {
            s = Clamp01(-along1 / length1);
        } else {
            const float both = Vector3::Dot(first, second);
            const float determinant = length1 * length2 - both * both;
            if (determinant > 1e-6f * length1 * length2) {
                s = Clamp01((both * along2 - along1 * length2) / determinant);
            }
            t = (both * s + along2) / length2;
            if (t < 0 || t > 1) {
                t = Clamp01(t);
                s = Clamp01((both * t - along1) / length1);
            }
        }
    }
    return {a + first * s, c + second * t};
}

/// Whether the point is above or below the triangle, along its normal.
bool IsOver(const Vector3& point, const Vector3& a, const Vector3& b, const Vector3& c,
            const Vector3& normal) {
    const auto isInside = [&](const Vector3& from, const Vector3& to) {
        return Vector3::Dot(Vector3::Cross(to - from, point - from), normal) >= 0;
    };
    return isInside(a, b) && isInside(b, c) && isInside(c, a);
}

}  // namespace

void Obstacles::AddTriangle(const Vector3& a, const Vector3& b, const Vector3& c) {
    const PreciseVector normal = PreciseVector::Cross(PreciseVector(b) - a, PreciseVector(c) - a);
    const double length = normal.Length();
    if (!(length > 1e-12)) return;
    const Vector3 min{std::min({a.x, b.x, c.x}), std::min({a.y, b.y, c.y}), std::min({a.z, b.z, c.z})};
    const Vector3 max{std::max({a.x, b.x, c.x}), std::max({a.y, b.y, c.y}), std::max({a.z, b.z, c.z})};
    _triangles.push_back({a, b, c, (normal * (1 / length)).Rounded(), min, max});
}

const std::vector<Obstacles::Overlap>& Obstacles::FindOverlaps(const UprightCapsule& capsule) {
    _overlaps.clear();
    const Vector3 reach{capsule.radius, capsule.radius + capsule.core, capsule.radius};
    const Vector3 low = capsule.center - reach, high = capsule.center + reach;
    for (const Triangle& triangle : _triangles) {
        if (low.x <= triangle.max.x && triangle.min.x <= high.x && low.y <= triangle.max.y &&
            triangle.min.y <= high.y && low.z <= triangle.max.z && triangle.min.z <= high.z) {
            Touch(capsule, triangle);
        }
    }
    for (const Capsule& other : _capsules) {
        const Nearest nearest = Between(capsule.Low(), capsule.High(), other.a, other.b);
        const float distance = nearest.Distance();
        if (distance >= capsule.radius + other.radius || distance < 0.0001f) continue;
        const Vector3 normal = (nearest.onFirst - nearest.onSecond) / distance;
        _overlaps.push_back({capsule.radius + other.radius - distance, normal,
                             nearest.onSecond + normal * other.radius, false});
    }
    return _overlaps;
}

void Obstacles::Touch(const UprightCapsule& capsule, const Triangle& triangle) {
    const auto& [a, b, c, normal, min, max] = triangle;
    const Vector3 low = capsule.Low(), high = capsule.High();
    const float toLow = Vector3::Dot(normal, low - a), toHigh = Vector3::Dot(normal, high - a);
    if (toLow + toHigh <= 0) return;  // the capsule's middle is behind the surface
    const float least = std::min(toLow, toHigh);
    if (least >= capsule.radius) return;

    const Vector3& end = toLow <= toHigh ? low : high;
    if (least >= 0 && IsOver(end, a, b, c, normal)) {
        _overlaps.push_back({capsule.radius - least, normal, end - normal * least, true});
        return;
    }
    if (least < 0) {
        const Vector3 crossing = low + (high - low) * (toLow / (toLow - toHigh));
        if (IsOver(crossing, a, b, c, normal)) {
            _overlaps.push_back({capsule.radius - least, normal, crossing, true});
            return;
        }
    }
    Nearest nearest = Between(low, high, a, b);
    for (const Nearest& other : {Between(low, high, b, c), Between(low, high, c, a)}) {
        if (other.Distance() < nearest.Distance()) nearest = other;
    }
    const float distance = nearest.Distance();
    if (distance >= capsule.radius) return;
    const Vector3 away = distance > 0.0001f ? (nearest.onFirst - nearest.onSecond) / distance : normal;
    _overlaps.push_back({capsule.radius - distance, away, nearest.onSecond, false});
}

std::optional<float> Obstacles::FindGround(float x, float z, float low, float high, float minNormalY) const {
    std::optional<float> highest;
    for (const Triangle& triangle : _triangles) {
        const auto& [a, b, c, normal, min, max] = triangle;
        if (normal.y < minNormalY || x < min.x || x > max.x || z < min.z || z > max.z) continue;
        const float y = a.y - (normal.x * (x - a.x) + normal.z * (z - a.z)) / normal.y;
        if (y < low || y > high || (highest && y <= *highest)) continue;
        if (IsOver({x, y, z}, a, b, c, normal)) highest = y;
    }
    return highest;
}

}  // namespace Engine

#pragma once

#include "engine/math/Vector2.h"

namespace Engine {

/// A rectangle with its lower left corner at (x, y); y points up.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    static constexpr Rect FromCorners(Vector2 min, Vector2 max) {
        return {min.x, min.y, max.x - min.x, max.y - min.y};
    }

    constexpr bool operator==(const Rect&) const = default;
    constexpr Vector2 Min() const { return {x, y}; }
    constexpr Vector2 Max() const { return {x + width, y + height}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }

    /// The left and lower edges are inside, the right and upper ones are not.
    constexpr bool Contains(Vector2 point) const {
        return point.x >= x && point.y >= y && point.x < x + width && point.y < y + height;
    }
    constexpr bool Overlaps(const Rect& other) const {
        return other.x < x + width && other.y < y + height && x < other.x + other.width &&
               y < other.y + other.height;
    }
};

}  // namespace Engine

#pragma once

namespace Engine {

/// A point in clip space, or any four numbers.
struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr bool operator==(const Vector4&) const = default;
};

}  // namespace Engine

#pragma once

#include <cstdint>
#include <string_view>

namespace Engine {

/// The layers of scene objects, 0 to 31, and which of them touch each other in physics.
class Layers {
  public:
    static constexpr int Count = 32;

    /// Returns -1 if no layer has this name.
    static int Find(std::string_view name);
    static void SetName(int layer, std::string_view name);

    /// Whether there are contacts and triggers between two layers. By default, no layers collide.
    static bool CanCollide(int a, int b);
    static void SetCanCollide(int a, int b, bool canCollide);

    /// A set of layers as bits, for casts and cameras.
    using Mask = uint32_t;
    static constexpr Mask All = 0xffffffff;
    static constexpr Mask Of(int layer) { return 1u << layer; }
    /// The layers that a cast without a mask checks.
    static Mask Default();
    static void SetDefault(Mask mask);
};

}  // namespace Engine

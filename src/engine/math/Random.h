#pragma once

#include <cstdint>

namespace Engine {

/// Uniform random numbers. The same seed gives the same numbers on every machine. Not for secrets.
class Random {
  public:
    /// Seeded differently each time.
    Random();
    explicit Random(std::uint64_t seed) : _state(seed) {}

    /// The game's shared generator, one per thread. To get the same numbers each time, seed it:
    /// `Random::Shared() = Random(1)`.
    static Random& Shared();

    /// Returns a number from `min` up to, but not including, `max`. Returns `min` if there is none.
    std::int32_t Int(std::int32_t min, std::int32_t max);
    /// Both ends are included.
    float Float(float min, float max);
    /// 0 to 1, both included.
    float Float() { return Float(0, 1); }

    std::uint64_t Bits();

  private:
    std::uint64_t _state;
};

}  // namespace Engine

#include "engine/math/Random.h"

#include <random>

namespace Engine {

Random::Random() {
    std::random_device device;
    _state = static_cast<std::uint64_t>(device()) << 32 | device();
}

Random& Random::Shared() {
    thread_local Random random;
    return random;
}

// SplitMix64: a counter whose bits are thoroughly mixed.
std::uint64_t Random::Bits() {
    std::uint64_t z = _state += 0x9E3779B97F4A7C15u;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9u;
    z = (z ^ z >> 27) * 0x94D049BB133111EBu;
    return z ^ z >> 31;
}

std::int32_t Random::Int(std::int32_t min, std::int32_t max) {
    if (max <= min) return min;
    const std::uint64_t count = static_cast<std::uint32_t>(max) - static_cast<std::uint32_t>(min);
    // Scales 64 random bits to the range: no number is favoured by more than one in 2^32.
    return static_cast<std::int32_t>(
        static_cast<std::uint32_t>(min) +
        static_cast<std::uint32_t>(static_cast<unsigned __int128>(Bits()) * count >> 64));
}

float Random::Float(float min, float max) {
    constexpr std::uint32_t Steps = (1u << 24) - 1;
    const float share = static_cast<float>(Bits() >> 40) / static_cast<float>(Steps);
    return share == 1 ? max : min + (max - min) * share;
}

}  // namespace Engine

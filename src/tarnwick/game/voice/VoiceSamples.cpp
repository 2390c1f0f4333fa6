#include "tarnwick/game/voice/VoiceSamples.h"

#include <algorithm>
#include <cmath>

#include "engine/runtime/Error.h"

namespace Vornhelm::Tarnwick::Voice {

using namespace Engine;

Bytes EncodeSamples(std::span<const float> samples) {
    Bytes bytes;
    bytes.reserve(2 * samples.size());
    for (const float sample : samples) {
        const float scaled = std::isnan(sample) ? 0 : std::clamp(sample * 32768, -32768.0f, 32767.0f);
        const auto value = uint16_t(int16_t(scaled));
        bytes.push_back(uint8_t(value));
        bytes.push_back(uint8_t(value >> 8));
    }
    return bytes;
}

Samples DecodeSamples(ByteView bytes) {
    const size_t count = bytes.size() / 2;
    if (count > MaxDelay) throw ArgumentError("a voice packet is too long");
    Samples samples(count);
    for (size_t i = 0; i < count; i++) {
        samples[i] = float(int16_t(bytes[2 * i] | bytes[2 * i + 1] << 8)) / 32768;
    }
    return samples;
}

}  // namespace Vornhelm::Tarnwick::Voice

#pragma once

#include <span>
#include <vector>

#include "engine/runtime/Bytes.h"

namespace Vornhelm::Tarnwick::Voice {

/// What is said, on its way from a microphone to the others: one channel, in samples from -1 to 1.
using Samples = std::vector<float>;

inline constexpr int SampleRate = 8000;
/// Microphone and loudspeaker each have a ring of one second, in which writing runs ahead of reading.
inline constexpr int RingSize = SampleRate;
/// As much as one packet usually holds, at 15 a second.
inline constexpr int PacketSize = 533;
/// More than that is never waited for, neither by who speaks nor by who listens: 0.2 s.
inline constexpr int MostDelay = 1599;

/// Places in a ring.
struct RingIndex {
    /// How far it is forward. From a place to itself it is the whole way round.
    static constexpr int Distance(int from, int to, int size) {
        return to > from ? to - from : to - from + size;
    }
    static constexpr int Back(int position, int count, int size) {
        return position < count ? position - count + size : position - count;
    }
    static constexpr int Forward(int position, int count, int size) {
        return position + count < size ? position + count : position + count - size;
    }
};

/// Two bytes for each sample, the low one first.
Engine::Bytes EncodeSamples(std::span<const float> samples);
/// ArgumentError for more than a packet ever holds.
Samples DecodeSamples(Engine::ByteView bytes);

}  // namespace Vornhelm::Tarnwick::Voice

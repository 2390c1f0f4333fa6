#pragma once

#include <span>
#include <vector>

#include "engine/runtime/Bytes.h"

namespace Vornhelm::Tarnwick::Voice {

/// Recorded speech on its way from a microphone to the other players: one channel, with samples from -1 to 1.
using Samples = std::vector<float>;

inline constexpr int SampleRate = 8000;
/// The microphone and each VoicePlayer have a ring buffer of one second, in which writing is ahead of
/// reading.
inline constexpr int RingSize = SampleRate;
/// The usual size of a packet, at 15 per second.
inline constexpr int PacketSize = 533;
/// The maximum delay, both for the speaker and for the listeners: 0.2 s.
inline constexpr int MaxDelay = 1599;

/// Calculates positions in a ring buffer.
struct RingIndex {
    /// Returns the distance forwards. From a position to itself, it is a whole turn.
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

/// Encodes each sample as two bytes, the low one first.
Engine::Bytes EncodeSamples(std::span<const float> samples);
/// Throws ArgumentError if there are more samples than a packet can contain.
Samples DecodeSamples(Engine::ByteView bytes);

}  // namespace Vornhelm::Tarnwick::Voice

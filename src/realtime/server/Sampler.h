#pragma once

#include <optional>

#include "realtime/codec/Samples.h"
#include "realtime/codec/StreamMessages.h"

namespace Realtime {

/// Chooses the samples of a room's streams (see Samples): at most one item of each view per second. New ones
/// are sent together, because each message costs a phone a datagram and a confirmation.
class Sampler {
  public:
    /// Called for each relayed item of a client that packs its streams. Throws if the item should become a
    /// sample but is invalid.
    void HandleItem(const Wire::PackedStream& item, Engine::ByteView packed, std::uint64_t now);
    void Forget(std::int32_t view);
    const Samples& Known() const { return _samples; }

    /// Returns the new samples when it is time to send them, packed with the previous ones. From time to time
    /// it returns all samples instead, because clients keep those of removed views until then.
    std::optional<Wire::StreamSamples> TakeNewSamples(std::uint64_t now);
    /// Returns all samples, for a player who has entered or returned.
    Wire::StreamSamples All() const;

  private:
    bool Wants(const Wire::PackedStream& item, std::uint64_t now) const;

    Samples _samples;
    Wire::StreamSamples _newSamples;
    std::uint64_t _newSamplesSince = 0;
    int _gone = 0;  // removed views with samples, since all samples were last sent
};

}  // namespace Realtime

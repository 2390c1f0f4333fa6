#pragma once

#include <optional>

#include "realtime/codec/Samples.h"
#include "realtime/codec/StreamMessages.h"

namespace Realtime {

/// Chooses the samples of a room's streams: once a second the next item of each view. All of them are told in
/// one message, which is one datagram and one confirmation for a phone.
class Sampler {
  public:
    /// An item that is passed on. Raises when it is to be a sample and makes no sense.
    void See(const Wire::PackedStream& item, Engine::ByteView packed, std::uint64_t now);
    void Forget(std::int32_t view);
    const Samples& Known() const { return _samples; }

    /// The new samples, when it is time to tell them. They are packed by those before. Now and then it is all
    /// of them anew: players keep those of views that have gone until then.
    std::optional<Wire::StreamSamples> TakeNews(std::uint64_t now);
    /// For who comes: all that the others know.
    Wire::StreamSamples All() const;

  private:
    bool Wants(const Wire::PackedStream& item, std::uint64_t now) const;

    Samples _samples;
    Wire::StreamSamples _news;
    std::uint64_t _newsSince = 0;
    int _gone = 0;  // views with samples, since all were told anew
};

}  // namespace Realtime

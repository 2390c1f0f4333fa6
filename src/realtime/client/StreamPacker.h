#pragma once

#include <functional>

#include "realtime/codec/Samples.h"
#include "realtime/codec/StreamMessages.h"

namespace Realtime {

/// Packs the streams that this client sends and unpacks those that it receives, on the network thread. The
/// client layer only sees plain ones.
class StreamPacker {
  public:
    /// Prepares for a new connection.
    void Reset() { _samples.Clear(); }

    /// Returns the message as it is to be sent.
    Engine::Bytes Pack(Engine::Bytes message, std::uint64_t now) const;
    /// Calls back for each plain message that this one contains. Stream items that cannot be unpacked are
    /// skipped.
    void Unpack(Engine::ByteView message, std::uint64_t now,
                const std::function<void(Engine::Bytes)>& receive);

  private:
    void UnpackItem(std::uint32_t time, Reader& reader,
                    const std::function<void(Engine::Bytes)>& receive) const;
    /// Returns false for an item that cannot be read. A modified client may pack nonsense, and the other
    /// players' items in the same message must not get lost with it.
    bool Read(std::int32_t view, std::uint8_t sample, Engine::ByteView packed, Engine::Bytes& values) const;

    Samples _samples;
};

}  // namespace Realtime

#pragma once

#include <functional>

#include "realtime/codec/Samples.h"
#include "realtime/codec/StreamMessages.h"

namespace Realtime {

/// Packs the streams of one connection's client, and unpacks those of the others, on the thread of the
/// network. The client layer sees plain ones only.
class StreamPacker {
  public:
    /// For another connection.
    void Reset() { _samples.Clear(); }

    /// How a message is to be sent.
    Engine::Bytes Pack(Engine::Bytes message, std::uint64_t now) const;
    /// Calls back with each plain message that has come with this one. Those that make no sense are left out.
    void Unpack(Engine::ByteView message, std::uint64_t now,
                const std::function<void(Engine::Bytes)>& receive);

  private:
    void UnpackItem(std::uint32_t time, Reader& reader,
                    const std::function<void(Engine::Bytes)>& receive) const;
    /// False for what nobody can read. A changed client may pack nonsense: what others say comes together
    /// with it, and must not get lost with it.
    bool Read(std::int32_t view, std::uint8_t sample, Engine::ByteView packed, Engine::Bytes& values) const;

    Samples _samples;
};

}  // namespace Realtime

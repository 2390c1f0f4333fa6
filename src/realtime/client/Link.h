#pragma once

#include <memory>
#include <string>

#include "engine/runtime/Bytes.h"
#include "realtime/Callbacks.h"
#include "realtime/Limits.h"

namespace Realtime {

struct LinkEvent {
    enum class Kind { Opened, Received, Closed };
    Kind kind = Kind::Closed;
    Engine::Bytes message = {};  // for Received
    Channel channel = Channel::Ordered;
    std::uint64_t time = 0;                                             // of arrival, on the link's clock
    DisconnectCause cause = DisconnectCause::InternalReceiveException;  // for Closed
};

/// The client layer's connection to the server; at most one at a time. It stays alive by itself, even if the
/// main thread is busy for a long time.
class Link {
  public:
    virtual ~Link() = default;

    /// Ends with Opened or Closed. An older connection is forgotten.
    virtual void Open(const std::string& address, std::uint16_t port) = 0;
    virtual void Send(Engine::Bytes message, Channel channel) = 0;
    /// Ends with Closed, when everything sent before has arrived or after about a second.
    virtual void Close() = 0;
    /// Ends the connection without further events.
    virtual void Abort() = 0;

    /// Takes the next event. Returns false if there is none.
    virtual bool Poll(LinkEvent& event) = 0;
    /// A monotonic clock in ms.
    virtual std::uint64_t Now() const = 0;
};

/// The real link: ENet on a thread of its own.
std::unique_ptr<Link> MakeNetworkLink();

}  // namespace Realtime

#pragma once

#include <cstdint>
#include <span>

#include "engine/runtime/Bytes.h"
#include "realtime/Callbacks.h"
#include "realtime/Limits.h"

namespace Realtime {

/// Identifies a connection while it exists. Reused afterwards.
using ConnectionId = std::uint32_t;

/// What the rooms need from the network. No method calls back into the rooms.
class Outlet {
  public:
    virtual ~Outlet() = default;

    virtual void Send(std::span<const ConnectionId> receivers, Engine::ByteView message, Channel channel) = 0;
    /// Ends a connection after delivering what was sent before, or at once if the cause is that it broke. The
    /// rooms have already forgotten it.
    virtual void Close(ConnectionId connection, DisconnectCause cause) = 0;
};

}  // namespace Realtime

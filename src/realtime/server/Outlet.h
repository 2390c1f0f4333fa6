#pragma once

#include <cstdint>
#include <span>

#include "engine/runtime/Bytes.h"
#include "realtime/Callbacks.h"
#include "realtime/Limits.h"

namespace Realtime {

/// Names a connection while it stands; used again afterwards.
using ConnectionId = std::uint32_t;

/// What the rooms need of the network. Nothing here calls back into them.
class Outlet {
  public:
    virtual ~Outlet() = default;

    virtual void Send(std::span<const ConnectionId> receivers, Engine::ByteView message, Channel channel) = 0;
    /// Ends a connection after what was sent before. The rooms have already forgotten it.
    virtual void Close(ConnectionId connection, DisconnectCause cause) = 0;
};

}  // namespace Realtime

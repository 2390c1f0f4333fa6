#pragma once

#include "engine/runtime/RateLimit.h"
#include "realtime/Limits.h"

namespace Realtime {

/// What one client may send in a given time. In a room it belongs to the player's place, so that reconnecting
/// does not renew it.
class Allowance {
  public:
    explicit Allowance(std::uint64_t now) : _bytes(MaxByteRate, MaxByteBurst, FirstBytes, now) {}

    /// Returns false if the client has sent too much. In a crowd, everything counts several times; see
    /// CrowdOf.
    bool TakeMessage(std::uint64_t now, size_t size, double crowd) {
        return _messages.Take(now, crowd) && _bytes.Take(now, crowd * double(size));
    }
    /// Returns how much of a new player's initial allowance is used up, from 0 to 1. It recovers with time.
    double UsedAtFirst(std::uint64_t now) { return std::max(0.0, 1 - _bytes.Left(now) / FirstBytes); }
    /// Returns false if the stream item must be dropped.
    bool TakeStreamItem(std::uint64_t now, size_t size, double crowd) {
        return _items.Take(now, crowd) && _itemBytes.Take(now, crowd * double(size));
    }
    /// Returns how many times everything counts: it has to be sent to all listeners, and the limits are made
    /// for at most 16 of them.
    static double CrowdOf(int listeners) { return std::max(1.0, listeners / 16.0); }

  private:
    Engine::RateLimit _messages{MaxMessageRate, MaxMessageBurst};
    Engine::RateLimit _bytes;
    Engine::RateLimit _items{MaxStreamRate, MaxStreamRate};
    Engine::RateLimit _itemBytes{MaxStreamByteRate, MaxStreamByteRate};
};

}  // namespace Realtime

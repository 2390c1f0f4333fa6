#pragma once

#include "engine/runtime/RateLimit.h"
#include "realtime/Limits.h"

namespace Realtime {

/// What one client may say within a time. In a room it belongs to his place there, so that a lost connection
/// gives him no more of it.
class Allowance {
  public:
    explicit Allowance(std::uint64_t now) : _bytes(MaxByteRate, MaxByteBurst, FirstBytes, now) {}

    /// False: no client layer sends so much. In a crowd everything counts several times; see CrowdOf.
    bool TakeMessage(std::uint64_t now, size_t size, double crowd) {
        return _messages.Take(now, crowd) && _bytes.Take(now, crowd * double(size));
    }
    /// How much of what every newcomer may say at once has been said, 0 to 1. Time pays it back.
    double UsedAtFirst(std::uint64_t now) { return std::max(0.0, 1 - _bytes.Left(now) / FirstBytes); }
    /// False: the stream item is dropped.
    bool TakeStreamItem(std::uint64_t now, size_t size, double crowd) {
        return _items.Take(now, crowd) && _itemBytes.Take(now, crowd * double(size));
    }
    /// What is said has to be sent to all who hear it. The limits are made for matches; a hundred who talk to
    /// each other would keep the server busy for all.
    static double CrowdOf(int listeners) { return std::max(1.0, listeners / 16.0); }

  private:
    Engine::RateLimit _messages{MaxMessageRate, MaxMessageBurst};
    Engine::RateLimit _bytes;
    Engine::RateLimit _items{MaxStreamRate, MaxStreamRate};
    Engine::RateLimit _itemBytes{MaxStreamByteRate, MaxStreamByteRate};
};

}  // namespace Realtime

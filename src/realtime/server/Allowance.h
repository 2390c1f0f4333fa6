#pragma once

#include "realtime/Limits.h"
#include "realtime/RateLimit.h"

namespace Realtime {

/// What one client may say within a time. In a room it belongs to his place there, so that a lost connection
/// gives him no more of it.
class Allowance {
  public:
    explicit Allowance(std::uint64_t now) : _bytes(MaxByteRate, MaxByteBurst, FirstBytes, now) {}

    /// False: no client layer sends so much.
    bool TakeMessage(std::uint64_t now, size_t size) {
        return _messages.Take(now) && _bytes.Take(now, double(size));
    }
    /// How much of what every newcomer may say at once has been said, 0 to 1. Time pays it back.
    double UsedAtFirst(std::uint64_t now) { return std::max(0.0, 1 - _bytes.Left(now) / FirstBytes); }
    /// False: the stream item is dropped.
    bool TakeStreamItem(std::uint64_t now, size_t size) {
        return _items.Take(now) && _itemBytes.Take(now, double(size));
    }

  private:
    RateLimit _messages{MaxMessageRate, MaxMessageBurst};
    RateLimit _bytes;
    RateLimit _items{MaxStreamRate, MaxStreamRate};
    RateLimit _itemBytes{MaxStreamByteRate, MaxStreamByteRate};
};

}  // namespace Realtime

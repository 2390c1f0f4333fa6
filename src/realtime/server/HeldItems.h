#pragma once

#include <deque>
#include <vector>

#include "realtime/server/Hall.h"

namespace Realtime {

/// Holds stream items back for a moment, so that a phone gets several of them in one datagram.
class HeldItems {
  public:
    struct Bundle {
        ConnectionId receiver = 0;
        Milliseconds due = 0;
        Engine::Bytes message;  // empty if the receiver has disconnected
    };

    /// A bundle is due `longestHold` ms after its first item.
    HeldItems(size_t connectionCount, Milliseconds longestHold)
        : _open(connectionCount), _longestHold(longestHold) {}

    /// `item` is a complete PackedStream message.
    void Add(ConnectionId receiver, Engine::ByteView item, Milliseconds now);
    /// Drops a connection's items: from now on it belongs to another client, or to nobody.
    void Forget(ConnectionId receiver);

    /// Returns when the next bundle must be sent, or `fallback` if there is none.
    Milliseconds NextDue(Milliseconds fallback) const {
        return _bundles.empty() ? fallback : _bundles.front().due;
    }
    /// Takes the next bundle that must be sent by now. Returns false if there is none.
    bool TakeDue(Milliseconds now, Bundle& bundle);

  private:
    std::deque<Bundle> _bundles;       // ordered by due time
    std::uint64_t _taken = 0;          // number of bundles taken
    std::vector<std::uint64_t> _open;  // by connection: the number of its last bundle, counted from 1
    const Milliseconds _longestHold;
};

}  // namespace Realtime

#pragma once

#include <deque>
#include <vector>

#include "realtime/server/Hall.h"

namespace Realtime {

/// Stream items wait a moment for others to the same client: a phone gets them in one datagram.
class HeldItems {
  public:
    struct Bundle {
        ConnectionId receiver = 0;
        Milliseconds due = 0;
        Engine::Bytes message;  // empty when the receiver has gone
    };

    /// Items wait for at most so many ms.
    HeldItems(size_t connectionCount, Milliseconds longestHold)
        : _open(connectionCount), _longestHold(longestHold) {}

    /// `item` is a whole PackedStream message.
    void Add(ConnectionId receiver, Engine::ByteView item, Milliseconds now);
    /// Somebody else has the connection from now on, or nobody.
    void Forget(ConnectionId receiver);

    /// When something is to be sent, or `otherwise`.
    Milliseconds NextDue(Milliseconds otherwise) const {
        return _bundles.empty() ? otherwise : _bundles.front().due;
    }
    /// Takes what is to be sent by now; false when there is nothing.
    bool TakeDue(Milliseconds now, Bundle& bundle);

  private:
    std::deque<Bundle> _bundles;       // in the order of their time
    std::uint64_t _taken = 0;          // bundles
    std::vector<std::uint64_t> _open;  // by connection: the number of its last bundle, counted from 1
    const Milliseconds _longestHold;
};

}  // namespace Realtime

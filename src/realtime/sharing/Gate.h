#pragma once

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <string>
#include <thread>

#include "realtime/sharing/Networks.h"

namespace Realtime {

/// Limits how many new connections a network may open, and blocks networks that open far too many, for a
/// second at a time.
///
/// The system itself drops a blocked network's attempts to connect before they enter any queue. So they crowd
/// out nobody else's, however busy the machine is. Existing connections are not affected. For TCP, newer
/// systems only do this if root requests it; for other users, the services close each of these connections as
/// it arrives.
class Gate {
  public:
    enum class Kind {
        Stream,  // the socket listens for TCP connections
        Rooms    // the socket receives the datagrams of the room service
    };

    /// A network may open `maxAtOnce` connections at once, then 50 per second.
    Gate(int socket, Kind kind, int maxAtOnce);
    ~Gate();
    Gate(const Gate&) = delete;

    /// Whether a network may open another connection now; see NetworkOf. A network that keeps exceeding the
    /// limit more than a hundred times a second is blocked, if it has an IPv4 address.
    bool Admits(const std::string& network);

  private:
    using Clock = std::chrono::steady_clock;

    void Refuse(const std::string& network);
    void Run();
    /// Tells the system whose attempts to connect it should drop.
    void Apply() const;

    const int _socket;
    const Kind _kind;
    std::mutex _mutex;
    std::condition_variable _wake;
    NetworkRateLimits _openings;
    static constexpr int RefusalsBeforeBlock = 100;
    NetworkRateLimits _refusals{RefusalsBeforeBlock, RefusalsBeforeBlock};
    std::map<std::uint32_t, Clock::time_point> _closed;  // until when, by address
    bool _isEnding = false;
    std::thread _thread;
};

}  // namespace Realtime

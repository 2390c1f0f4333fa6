#pragma once

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <string>
#include <thread>

#include "realtime/sharing/Networks.h"

namespace Realtime {

/// Says how many new connections a network may have, and keeps those away from a socket who begin far too
/// many, for a second each time.
///
/// The system itself drops what they send, before it stands in any queue. So nobody is lost behind them,
/// however many there are and however busy the machine is. Connections that stand already are not touched.
/// Newer systems do so for TCP only if root asks; for others the services close each of them as it comes.
class Gate {
  public:
    enum class Kind {
        Stream,  // the socket listens for TCP connections
        Rooms    // it gets the datagrams of the room service
    };

    /// So many connections of one network may begin at once, and then 50 a second.
    Gate(int socket, Kind kind, int mostAtOnce);
    ~Gate();
    Gate(const Gate&) = delete;

    /// Whether one more may begin now; see NetworkOf. Who has come a hundred times too often in a second is
    /// kept away. Only addresses of IPv4 can be.
    bool Admits(const std::string& network);

  private:
    using Clock = std::chrono::steady_clock;

    void Refuse(const std::string& network);
    void Run();
    /// Tells the system whom to drop.
    void Apply() const;

    const int _socket;
    const Kind _kind;
    std::mutex _mutex;
    std::condition_variable _wake;
    Paces _openings;
    static constexpr int Patience = 100;
    Paces _refusals{Patience, Patience};
    std::map<std::uint32_t, Clock::time_point> _closed;  // by address, until when
    bool _isEnding = false;
    std::thread _thread;
};

}  // namespace Realtime

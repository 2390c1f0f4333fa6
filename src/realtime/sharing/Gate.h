#pragma once

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <string>
#include <thread>

#include "realtime/sharing/Networks.h"

namespace Realtime {

/// Keeps those away from a socket who begin far too many connections, for a second each time.
///
/// The system itself drops what they send, before it stands in any queue. So nobody is lost behind them,
/// however many there are and however busy the machine is. Connections that stand already are not touched.
class Gate {
  public:
    enum class Kind {
        Stream,  // the socket listens for TCP connections
        Rooms    // it gets the datagrams of the room service
    };

    Gate(int socket, Kind kind);
    ~Gate();
    Gate(const Gate&) = delete;

    /// Somebody of a network has come too often. When that happens a hundred times in a second, it is kept
    /// away. From any thread; see NetworkOf. Only addresses of IPv4 can be kept away.
    void Refuse(const std::string& network);

  private:
    using Clock = std::chrono::steady_clock;

    void Run();
    /// Tells the system whom to drop.
    void Apply() const;

    const int _socket;
    const Kind _kind;
    std::mutex _mutex;
    std::condition_variable _wake;
    static constexpr int Patience = 100;
    Paces _refusals{Patience, Patience};
    std::map<std::uint32_t, Clock::time_point> _closed;  // by address, until when
    bool _isEnding = false;
    std::thread _thread;
};

}  // namespace Realtime

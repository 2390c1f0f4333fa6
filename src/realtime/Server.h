#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <thread>

#include "realtime/Limits.h"

namespace Realtime {

/// The room service: serves rooms on a thread of its own from construction to destruction.
class Server {
  public:
    struct Options {
        /// Other machines can only come in when this is not a loopback address.
        std::string address = "127.0.0.1";
        /// 0 takes a free one.
        std::uint16_t port = DefaultPort;
        int maxClients = 500;
        int maxRooms = 200;
    };

    /// Raises when the address cannot be had.
    explicit Server(const Options& options);
    Server() : Server(Options()) {}
    /// Ends all connections.
    ~Server();

    std::uint16_t Port() const { return _port; }
    int ClientCount() const { return _clientCount; }

  private:
    std::unique_ptr<class ServerLoop> _loop;
    std::uint16_t _port = 0;
    std::atomic<int> _clientCount = 0;
    std::atomic<bool> _isEnding = false;
    std::thread _thread;
};

}  // namespace Realtime

#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <thread>

#include "realtime/Limits.h"

namespace Realtime {

/// The room service. It serves rooms on a thread of its own from construction to destruction.
class Server {
  public:
    struct Options {
        /// Other machines can only connect if this is not a loopback address.
        std::string address = "127.0.0.1";
        /// 0 selects a free port.
        std::uint16_t port = DefaultPort;
        int maxClients = 500;
        int maxRooms = 200;
        /// The number of bytes that may wait for one client. A client that does not keep up counts as
        /// disconnected, so nobody waits for it.
        size_t maxUnsent = 4 << 20;
        /// The number of bytes that may wait for all clients. Beyond that, the network with the most waiting
        /// bytes loses clients.
        size_t maxUnsentOfAll = 512 << 20;
    };

    /// Throws if the address cannot be used.
    explicit Server(const Options& options);
    Server() : Server(Options()) {}
    /// Closes all connections.
    ~Server();

    std::uint16_t Port() const { return _port; }
    int ClientCount() const { return _clientCount; }
    /// Whether a player has a place in the room with that name, even if currently disconnected. Thread-safe.
    bool HasPlayer(const std::string& room, const std::string& userId) const;

  private:
    std::unique_ptr<class ServerLoop> _loop;
    std::uint16_t _port = 0;
    std::atomic<int> _clientCount = 0;
    std::atomic<bool> _isEnding = false;
    std::thread _thread;
};

}  // namespace Realtime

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
        /// Bytes that may wait for one client. Who does not keep up counts as away: nobody waits for him.
        size_t maxUnsent = 4 << 20;
        /// Bytes that may wait for all of them. Beyond that the network for which most waits loses clients.
        size_t maxUnsentOfAll = 512 << 20;
    };

    /// Raises when the address cannot be had.
    explicit Server(const Options& options);
    Server() : Server(Options()) {}
    /// Ends all connections.
    ~Server();

    std::uint16_t Port() const { return _port; }
    int ClientCount() const { return _clientCount; }
    /// Whether a player has a place in a room of that name, even if he is away for a moment. From any thread.
    bool HasPlayer(const std::string& room, const std::string& userId) const;

  private:
    std::unique_ptr<class ServerLoop> _loop;
    std::uint16_t _port = 0;
    std::atomic<int> _clientCount = 0;
    std::atomic<bool> _isEnding = false;
    std::thread _thread;
};

}  // namespace Realtime

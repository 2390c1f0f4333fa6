#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <random>
#include <string>
#include <thread>
#include <vector>

#include "Simulation.h"

namespace Realtime::Testing {

/// A bad network for real sockets: clients connect to a port of the relay as if it were the server. All
/// traffic stays on this machine.
class LossyRelay {
  public:
    /// Opens one port per client; 0 selects free ones. Nothing is relayed before `Start`.
    LossyRelay(size_t clients, NetworkConditions network, const std::string& host = "127.0.0.1",
               std::uint16_t port = 0);
    ~LossyRelay();

    std::uint16_t Port(size_t client) const { return _lines[client].port; }
    void Start(std::uint16_t serverPort, const std::string& serverHost = "127.0.0.1");
    /// While a client is unplugged, all datagrams that arrive from it or for it are dropped.
    void Unplug(size_t client, bool isUnplugged) { _isUnplugged[client] = isUnplugged; }

    /// The number of datagrams received, and how many of them were dropped.
    int Taken() const { return _taken; }
    int Dropped() const { return _dropped; }

  private:
    struct Line {
        int front = -1, back = -1;  // sockets towards the client and the server
        std::uint16_t port = 0;
        std::vector<std::uint8_t> client;  // the client's address, once it has sent something
    };
    struct Datagram {
        size_t line;
        bool toServer;
        std::vector<std::uint8_t> bytes;
    };

    void Serve();
    /// Uses a new address towards the server.
    void Connect(const Line& line);
    /// Called when the client has started a new connection: what the server still sends to the old one must
    /// not reach the new one.
    void EndConnection(size_t line);
    void Take(size_t line, bool fromClient);
    void Pass(const Datagram& datagram);

    const NetworkConditions _network;
    std::vector<Line> _lines;
    std::vector<std::uint8_t> _server;  // its address
    std::array<std::atomic<bool>, 16> _isUnplugged{};
    std::multimap<std::uint64_t, Datagram> _underway;  // by arrival time, in ms
    std::atomic<int> _taken = 0, _dropped = 0;
    std::mt19937 _random{1};
    std::atomic<bool> _isEnding = false;
    std::thread _thread;
};

}  // namespace Realtime::Testing

#pragma once

#include <deque>
#include <functional>
#include <map>
#include <random>

#include "realtime/Client.h"
#include "realtime/client/StreamPacker.h"
#include "realtime/server/Hall.h"

namespace Realtime::Testing {

struct NetworkConditions {
    int delay = 0;    // ms in each direction
    int jitter = 0;   // the delay varies by up to this much
    double loss = 0;  // the share of unreliable messages that get lost; ordered ones are delayed instead
};

/// Clients and a server in one thread, with a clock of their own: minutes pass in moments, and the same seed
/// gives the same run. Messages are delayed, lost and reordered as on a real network.
class Simulation : Outlet {
  public:
    explicit Simulation(NetworkConditions network = {}, unsigned seed = 1, Hall::Limits limits = {})
        : hall(limits, *this), network(network), _random(seed) {}

    /// A client's connection to the server.
    class Line : public Link {
      public:
        explicit Line(Simulation& simulation) : _simulation(simulation) {}
        ~Line() override { Abort(); }

        /// Nothing passes any more. Both sides notice after the usual silence.
        void Unplug();
        void Plug() { _isPlugged = true; }

        void Open(const std::string& address, std::uint16_t port) override;
        void Send(Engine::Bytes message, Channel channel) override;
        void Close() override;
        void Abort() override;
        bool Poll(LinkEvent& event) override;
        std::uint64_t Now() const override { return _simulation.now; }

      private:
        friend class Simulation;
        Simulation& _simulation;
        bool _isPlugged = true;
        ConnectionId _connection = 0;
        std::deque<LinkEvent> _events;
        StreamPacker _packer;
    };

    /// Lets time pass in steps of 10 ms, calling `step` after each.
    void Run(int ms, const std::function<void()>& step);

    Milliseconds now = 1000;
    Hall hall;
    NetworkConditions network;
    bool packsStreams = true;    // for clients that connect from now on
    size_t unreliableBytes = 0;  // sent by the server

  private:
    struct Wire {
        Line* line = nullptr;
        bool isDead = false;
        Milliseconds lastOrdered[2] = {0, 0};  // last arrival at the client and at the server
    };

    void Send(std::span<const ConnectionId> receivers, Engine::ByteView message, Channel channel) override;
    void Close(ConnectionId connection, DisconnectCause cause) override;

    /// Calls `arrival` when a message reaches the other end, unless it is lost or the wire is dead by then.
    void Deliver(ConnectionId connection, bool toServer, Channel channel, std::function<void(Wire&)> arrival);
    void Schedule(Milliseconds ms, std::function<void()> what) { _agenda.emplace(now + ms, std::move(what)); }

    std::map<ConnectionId, Wire> _wires;
    std::multimap<Milliseconds, std::function<void()>> _agenda;
    ConnectionId _lastConnection = 0;
    std::mt19937 _random;
};

}  // namespace Realtime::Testing

#pragma once

#include <chrono>

#include "realtime/Server.h"
#include "realtime/network/Host.h"
#include "realtime/server/Hall.h"
#include "realtime/server/HeldItems.h"
#include "realtime/sharing/Gate.h"
#include "realtime/sharing/Turns.h"

namespace Realtime {

/// The rooms on the network, served by the calling thread.
class ServerLoop : Outlet {
  public:
    explicit ServerLoop(const Server::Options& options);
    /// Closes all connections.
    ~ServerLoop() override;

    /// Runs one round: waits for messages for at most `longestWait` ms, handles them and answers.
    void Serve(int longestWait);
    /// Ends the wait. Thread-safe.
    void Wake() { _host.Wake(); }

    std::uint16_t Port() { return _host->address.port; }
    int ClientCount() const { return _hall.ClientCount(); }
    Hall& GetHall() { return _hall; }

  private:
    using Clock = std::chrono::steady_clock;

    void Send(std::span<const ConnectionId> receivers, Engine::ByteView message, Channel channel) override;
    void Close(ConnectionId connection, DisconnectCause cause) override;

    Milliseconds Now() const;
    void Handle(const ENetEvent& event);
    /// Handles the clients' messages in turns: a client that sends a lot waits until the others have been
    /// heard.
    void TakeTurns();
    /// Closes surplus connections before the slots run out.
    void KeepSlotsFree();
    void CloseSlowConnections();
    void CloseSlowConnection(ENetPeer& peer);
    void SendHeldItems();
    /// Whether the datagram is an attempt to connect, from a network that has made very many.
    bool IsFlood(const ENetHost& host);

    const Clock::time_point _start = Clock::now();
    Milliseconds _tickedAt = 0, _hastenedAt = 0, _measuredAt = 0;
    Host _host;
    Hall _hall;
    /// What is known about a connection's client. There is one Slot for each of ENet's peers.
    struct Slot {
        std::string network;
        std::uint32_t client = 0;  // the number of clients that have used this connection
        size_t waiting = 0;        // bytes that were received, but not handled yet
    };
    std::vector<Slot> _slots;
    HeldItems _held;
    Turns _turns;
    size_t _sent = 0;  // messages sent in this turn, counted per receiver
    Gate _gate;
    const size_t _maxUnsent, _maxUnsentOfAll;
};

}  // namespace Realtime

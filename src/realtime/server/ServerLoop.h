#pragma once

#include <chrono>

#include "realtime/Server.h"
#include "realtime/network/Host.h"
#include "realtime/server/Hall.h"
#include "realtime/server/HeldItems.h"
#include "realtime/sharing/Gate.h"
#include "realtime/sharing/Turns.h"

namespace Realtime {

/// The rooms on the network, served by whoever calls.
class ServerLoop : Outlet {
  public:
    explicit ServerLoop(const Server::Options& options);
    /// Ends all connections.
    ~ServerLoop() override;

    /// One round: waits for messages, at most so many ms, takes them and answers.
    void Serve(int longestWait);
    /// Ends the wait. From any thread.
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
    /// What clients have said is taken by turns: who says much waits until the others have been heard.
    void TakeTurns();
    /// Drops what nobody uses, in time for others to come.
    void KeepPlacesFree();
    void CloseSlowConnections();
    void CloseSlowConnection(ENetPeer& peer);
    void SendHeldItems();
    /// The datagram is an attempt to connect, of somebody who has made very many.
    bool IsFlood(const ENetHost& host);

    const Clock::time_point _start = Clock::now();
    Milliseconds _tickedAt = 0, _hastenedAt = 0, _measuredAt = 0;
    Host _host;
    Hall _hall;
    /// What is known of each connection's client: there is a place for each in ENet's list.
    struct Place {
        std::string network;
        std::uint32_t client = 0;  // counts those who have had it
        size_t waiting = 0;        // bytes that he has said and nobody has heard yet
    };
    std::vector<Place> _places;
    HeldItems _held;
    Turns _turns;
    size_t _sent = 0;  // messages in this turn, one for each receiver
    Gate _gate;
    const size_t _maxUnsent, _maxUnsentOfAll;
};

}  // namespace Realtime

#pragma once

#include <chrono>

#include "realtime/Server.h"
#include "realtime/network/Host.h"
#include "realtime/server/Hall.h"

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
    const Hall& GetHall() const { return _hall; }

  private:
    using Clock = std::chrono::steady_clock;

    void Send(std::span<const ConnectionId> receivers, Engine::ByteView message, Channel channel) override;
    void Close(ConnectionId connection, DisconnectCause cause) override;

    Milliseconds Now() const;
    void Handle(const ENetEvent& event);
    void CloseSlowConnections();

    const Clock::time_point _start = Clock::now();
    Milliseconds _tickedAt = 0, _hastenedAt = 0;
    Host _host;
    Hall _hall;
    const size_t _maxUnsent;
};

}  // namespace Realtime

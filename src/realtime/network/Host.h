#pragma once

#include <enet/enet.h>

#include <string>
#include <vector>

#include "engine/runtime/Bytes.h"
#include "engine/runtime/RateLimit.h"
#include "realtime/Limits.h"

namespace Realtime {

/// One end of the network: an ENet host with our settings, and a way to wake the thread that serves it.
class Host {
  public:
    /// For a server. Throws if the address cannot be used. Port 0 selects a free one.
    Host(const std::string& address, std::uint16_t port, size_t maxConnections);
    /// For a client.
    Host();
    Host(const Host&) = delete;
    ~Host();

    /// Returns when something arrives, after `Wake`, or after `ms` milliseconds.
    void Wait(int ms);
    /// Thread-safe.
    void Wake();

    /// For a client: from now on it only hears this server, including reports that nobody listens there.
    void ReceiveOnlyFrom(const ENetAddress& server);

    /// Takes the next event, or returns false if there is none for now. Call it until it returns false.
    bool Next(ENetEvent& event);
    /// Whether more datagrams are waiting to be read.
    bool HasMore() const;
    /// Whether the network has reported that the server cannot be reached.
    bool IsRefused() const { return _isRefused; }
    /// Sends what is waiting, within ENet's limits.
    void Flush() { enet_host_flush(_host); }

    ENetHost* operator->() { return _host; }
    ENetHost* Get() { return _host; }
    /// Both sides call this once the connection is established: changing these settings earlier could make it
    /// fail.
    static void SetUp(ENetPeer& peer);
    /// Keeps the pauses between retries short, so that a lost datagram causes little delay and a connection
    /// recovers soon after the network does. Call it every 10 ms while anything is in transit.
    void HastenRetries();
    /// ENet scans all connection slots several times per round. This leaves out the free ones at the end,
    /// except for a few for new connections. Call it several times a second.
    void FitConnections();
    /// The number of bytes that are waiting to be sent or confirmed, plus an overhead for each message.
    static size_t Backlog(ENetPeer& peer);

    /// Returns null if there is not enough memory for the message.
    static ENetPacket* MakePacket(Engine::ByteView message, Channel channel);

  private:
    explicit Host(ENetHost* host);

    ENetHost* _host = nullptr;
    size_t _maxConnections;
    std::vector<Engine::RateLimit> _earlyBytes;  // by connection
    int _wakeUp = -1;
    bool _isServiced = false;
    bool _isRefused = false;
};

}  // namespace Realtime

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
    /// For a server. Raises when the address cannot be had; port 0 takes a free one.
    Host(const std::string& address, std::uint16_t port, size_t maxConnections);
    /// For a client.
    Host();
    Host(const Host&) = delete;
    ~Host();

    /// Returns when something came in, after `Wake`, or after so many ms.
    void Wait(int ms);
    /// From any thread.
    void Wake();

    /// For a client: from then on only this server is heard, also when it says that nobody listens there.
    void Face(const ENetAddress& server);

    /// Takes the next event; false when there is none for now. Call it until then.
    bool Next(ENetEvent& event);
    /// More has come in since then.
    bool HasMore() const;
    /// The network has told that the server cannot be reached.
    bool IsRefused() const { return _isRefused; }
    /// Sends at once what waits.
    void Flush() { enet_host_flush(_host); }

    ENetHost* operator->() { return _host; }
    ENetHost* Get() { return _host; }
    /// Both sides call this when a connection stands, not earlier: ENet compares these settings before.
    static void SetUp(ENetPeer& peer);
    /// Keeps the pauses between attempts short, so that a lost datagram holds up little and a connection
    /// lives again soon after the network does. To be called every 10 ms while something is under way.
    void HastenRetries();
    /// ENet looks through all places for connections several times a round. This leaves out the free ones at
    /// the end, but for some newcomers. To be called some times a second.
    void FitConnections();
    /// Bytes that wait to be sent or confirmed.
    static size_t Backlog(ENetPeer& peer);

    /// Null when the message is too large for memory.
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

#include "realtime/server/ServerLoop.h"

#include <utility>

#include "engine/system/EchoRequest.h"

namespace Realtime {

namespace {

/// More connections than clients: one too many is told so, and dead ones hold their place for a while.
constexpr size_t SpareConnections = 64;
constexpr Milliseconds TickInterval = 50;
constexpr Milliseconds RetryInterval = 10;

/// Sends an echo request back as it came; false when the host has received something else. The mark's first
/// byte stands for a compressed datagram, which nobody sends here.
bool AnswerEcho(ENetHost& host) {
    using Engine::EchoRequest;
    const std::string_view data(reinterpret_cast<const char*>(host.receivedData), host.receivedDataLength);
    if (data.size() > EchoRequest::MaxSize || !data.starts_with(EchoRequest::Mark)) return false;
    // Two servers would answer each other for ever.
    if (host.receivedAddress.port == host.address.port) return true;
    ENetBuffer buffer{host.receivedData, host.receivedDataLength};
    enet_socket_send(host.socket, &host.receivedAddress, &buffer, 1);
    return true;
}

}  // namespace

ServerLoop::ServerLoop(const Server::Options& options)
    : _host(options.address, options.port, size_t(options.maxClients) + SpareConnections),
      _hall({options.maxClients, options.maxRooms}, *this),
      _maxUnsent(options.maxUnsent) {
    _host->intercept = [](ENetHost* host, ENetEvent*) { return AnswerEcho(*host) ? 1 : 0; };
}

ServerLoop::~ServerLoop() {
    for (size_t i = 0; i < _host->peerCount; ++i) {
        enet_peer_disconnect_now(&_host->peers[i], enet_uint32(DisconnectCause::DisconnectByServerLogic));
    }
}

Milliseconds ServerLoop::Now() const {
    return Milliseconds(std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - _start).count());
}

void ServerLoop::Serve(int longestWait) {
    _host.Wait(longestWait);
    ENetEvent event;
    while (_host.Next(event)) Handle(event);
    const Milliseconds now = Now();
    if (now - _hastenedAt >= RetryInterval) {
        _hastenedAt = now;
        _host.HastenRetries();
    }
    if (now - _tickedAt >= TickInterval) {
        _tickedAt = now;
        _hall.Tick(now);
        _host.FitConnections();
        CloseSlowConnections();
    }
    _host.Flush();
}

void ServerLoop::Handle(const ENetEvent& event) {
    const auto connection = ConnectionId(event.peer - _host->peers);
    switch (event.type) {
        case ENET_EVENT_TYPE_CONNECT:
            Host::SetUp(*event.peer);
            _hall.Open(connection, Now());
            break;
        case ENET_EVENT_TYPE_RECEIVE: {
            const std::unique_ptr<ENetPacket, void (*)(ENetPacket*)> packet(event.packet,
                                                                            enet_packet_destroy);
            _hall.Receive(connection, {packet->data, packet->dataLength}, Channel(event.channelID), Now());
            break;
        }
        case ENET_EVENT_TYPE_DISCONNECT:
            _hall.Close(connection, Now());
            break;
        default:
            break;
    }
}

void ServerLoop::CloseSlowConnections() {
    for (size_t i = 0; i < _host->peerCount; ++i) {
        ENetPeer& peer = _host->peers[i];
        if (peer.state != ENET_PEER_STATE_CONNECTED || Host::Backlog(peer) <= _maxUnsent) continue;
        _hall.Close(ConnectionId(i), Now());
        enet_peer_disconnect_now(&peer, enet_uint32(DisconnectCause::InternalReceiveException));
    }
}

void ServerLoop::Send(std::span<const ConnectionId> receivers, Engine::ByteView message, Channel channel) {
    ENetPacket* packet = Host::MakePacket(message, channel);
    if (!packet) throw Engine::InvalidOperationError("no memory for a message");
    // ENet has one limit for both ways, and drops longer packets without a word. It is meant for what clients
    // say; the past of a room can be longer.
    const size_t longestReceived = std::exchange(_host->maximumPacketSize, packet->dataLength);
    for (const ConnectionId receiver : receivers) {
        enet_peer_send(&_host->peers[receiver], enet_uint8(channel), packet);
    }
    _host->maximumPacketSize = longestReceived;
    if (packet->referenceCount == 0) enet_packet_destroy(packet);
}

void ServerLoop::Close(ConnectionId connection, DisconnectCause cause) {
    ENetPeer* peer = &_host->peers[connection];
    if (cause == DisconnectCause::InternalReceiveException) {
        enet_peer_disconnect_now(peer, enet_uint32(cause));  // dead: nothing more would arrive
    } else {
        enet_peer_disconnect_later(peer, enet_uint32(cause));
    }
}

}  // namespace Realtime

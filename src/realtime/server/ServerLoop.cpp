#include "realtime/server/ServerLoop.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "engine/system/EchoRequest.h"
#include "realtime/codec/StreamMessages.h"

namespace Realtime {

namespace {

/// There are more connections than clients: a client must be told if the server is full, and dead connections
/// keep their slot for a while.
constexpr size_t SpareConnections = 64;
constexpr size_t PlacesForNewcomers = 32;
/// A round first receives and then answers; each part stops after this time. The answers also stop after
/// about this many messages, counted per receiver: when confirmations are late, each message costs more than
/// the last one.
constexpr std::chrono::milliseconds LongestRound(5);
constexpr size_t MaxSentInRound = 500;
/// The processor time that each message costs later, when it is actually sent.
constexpr std::chrono::microseconds SendingTime(5);
/// The limit for one client's unhandled messages, in bytes. They only wait while the processor is busy.
constexpr size_t MaxWaiting = 2 * MaxByteBurst;
constexpr size_t MessageOverhead = 200;
/// The longest time that a stream item waits for others to the same client.
constexpr Milliseconds LongestHold = 18;
constexpr Milliseconds TickInterval = 50;
constexpr Milliseconds BacklogInterval = 250;
constexpr Milliseconds RetryInterval = 10;

/// ENet's callback cannot be given the server.
thread_local ServerLoop* serving = nullptr;

std::string NetworkOf(const ENetAddress& address) {
    char text[16] = "";
    enet_address_get_host_ip(&address, text, sizeof(text));
    return Realtime::NetworkOf(text);
}

/// Sends an echo request back unchanged. Returns false if the host has received something else. To ENet, the
/// mark's first byte would mean a compressed datagram, which nobody sends here.
bool AnswerEcho(ENetHost& host) {
    using Engine::EchoRequest;
    const std::string_view data(reinterpret_cast<const char*>(host.receivedData), host.receivedDataLength);
    if (data.size() > EchoRequest::MaxSize || !data.starts_with(EchoRequest::Mark)) return false;
    // Don't answer another server: the two would answer each other forever.
    if (host.receivedAddress.port == host.address.port) return true;
    ENetBuffer buffer{host.receivedData, host.receivedDataLength};
    enet_socket_send(host.socket, &host.receivedAddress, &buffer, 1);
    return true;
}

}  // namespace

ServerLoop::ServerLoop(const Server::Options& options)
    : _host(options.address, options.port, size_t(options.maxClients) + SpareConnections),
      _hall({options.maxClients, options.maxRooms}, *this),
      _slots(size_t(options.maxClients) + SpareConnections),
      _held(_slots.size(), LongestHold),
      _gate(_host->socket, Gate::Kind::Rooms, options.maxClients),
      _maxUnsent(options.maxUnsent),
      _maxUnsentOfAll(options.maxUnsentOfAll) {
    _host->intercept = [](ENetHost* host, ENetEvent*) {
        return AnswerEcho(*host) || serving->IsFlood(*host) ? 1 : 0;
    };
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
    serving = this;
    const Milliseconds begin = Now(), due = _held.NextDue(begin + Milliseconds(longestWait));
    _host.Wait(_turns.IsEmpty() && due > begin ? std::min(longestWait, int(due - begin)) : 0);
    // Receive first: what arrives includes the confirmations of sent messages, which must not get lost. The
    // more arrives, the fewer turns there are, and the less is sent.
    const auto end = Clock::now() + LongestRound;
    do {
        ENetEvent event;
        while (_host.Next(event)) Handle(event);
    } while (_host.HasMore() && Clock::now() < end);
    TakeTurns();
    const Milliseconds now = Now();
    if (now - _hastenedAt >= RetryInterval) {
        _hastenedAt = now;
        _host.HastenRetries();
    }
    if (now - _tickedAt >= TickInterval) {
        _tickedAt = now;
        _hall.Tick(now);
        _host.FitConnections();
        KeepSlotsFree();
    }
    if (now - _measuredAt >= BacklogInterval) {
        _measuredAt = now;
        CloseSlowConnections();
    }
    SendHeldItems();
    _host.Flush();
}

bool ServerLoop::IsFlood(const ENetHost& host) {
    // The first two bytes contain the number of the connection. Clients that have none yet send the highest
    // one.
    if (host.receivedDataLength < 2) return false;
    const int peer = (host.receivedData[0] << 8 | host.receivedData[1]) & ENET_PROTOCOL_MAXIMUM_PEER_ID;
    return peer == ENET_PROTOCOL_MAXIMUM_PEER_ID && !_gate.Admits(NetworkOf(host.receivedAddress));
}

void ServerLoop::Handle(const ENetEvent& event) {
    const auto connection = ConnectionId(event.peer - _host->peers);
    Slot& slot = _slots[connection];
    switch (event.type) {
        case ENET_EVENT_TYPE_CONNECT:
            _hall.Close(connection, Now());  // the previous client may still be waiting for its last turn
            Host::SetUp(*event.peer);
            _held.Forget(connection);
            slot = {NetworkOf(event.peer->address), slot.client + 1};
            _hall.Open(connection, slot.network, Now(), event.data == Wire::PacksStreams);
            break;
        case ENET_EVENT_TYPE_RECEIVE: {
            const std::shared_ptr<ENetPacket> packet(event.packet, enet_packet_destroy);
            const size_t size = packet->dataLength + MessageOverhead;
            slot.waiting += size;
            if (slot.waiting > MaxWaiting) {
                _hall.Kick(connection, Now());
                break;
            }
            const auto channel = Channel(event.channelID);
            _turns.Add({slot.network, connection}, [=, this, &slot, client = slot.client] {
                if (slot.client != client) return;  // the client has disconnected
                slot.waiting -= size;
                _hall.Receive(connection, {packet->data, packet->dataLength}, channel, Now());
            });
            break;
        }
        case ENET_EVENT_TYPE_DISCONNECT:
            // Handle this after everything that the client has sent before.
            _turns.Add({slot.network, connection}, [=, this, &slot, client = slot.client] {
                if (slot.client == client) _hall.Close(connection, Now());
            });
            break;
        default:
            break;
    }
}

void ServerLoop::TakeTurns() {
    const auto end = Clock::now() + LongestRound;
    for (size_t sent = 0; !_turns.IsEmpty() && sent < MaxSentInRound && Clock::now() < end; sent += _sent) {
        _sent = 0;
        const Guest guest = _turns.RunNext();
        _turns.Charge(guest, _sent * SendingTime);
    }
}

void ServerLoop::KeepSlotsFree() {
    const std::span peers(_host->peers, _host->peerCount);
    const auto isTaken = [](const ENetPeer& peer) { return peer.state != ENET_PEER_STATE_DISCONNECTED; };
    const size_t most = _slots.size() - PlacesForNewcomers;
    if (size_t(std::ranges::count_if(peers, isTaken)) <= most) return;
    Holders<ENetPeer> holders;
    for (ENetPeer& peer : peers | std::views::filter(isTaken))
        holders.Add(peer, {NetworkOf(peer.address), _hall.PriorityOf(ConnectionId(&peer - _host->peers))});
    while (holders.Total() > most) {
        ENetPeer* const surplus = holders.TakeSurplus();
        if (!surplus) return;
        _hall.Close(ConnectionId(surplus - _host->peers), Now());
        enet_peer_disconnect_now(surplus, enet_uint32(DisconnectCause::DisconnectByServerUserLimit));
    }
}

void ServerLoop::CloseSlowConnections() {
    Holders<ENetPeer> slow;
    for (ENetPeer& peer : std::span(_host->peers, _host->peerCount)) {
        // Kicked clients still get what was sent before.
        if (peer.state != ENET_PEER_STATE_CONNECTED && peer.state != ENET_PEER_STATE_DISCONNECT_LATER)
            continue;
        const size_t backlog = Host::Backlog(peer);
        if (backlog > _maxUnsent) {
            CloseSlowConnection(peer);
        } else if (backlog > 0) {
            slow.Add(peer, {NetworkOf(peer.address), -int(backlog), backlog});
        }
    }
    while (slow.Total() > _maxUnsentOfAll) {
        ENetPeer* const surplus = slow.TakeSurplus();
        if (!surplus) return;
        CloseSlowConnection(*surplus);
    }
}

void ServerLoop::CloseSlowConnection(ENetPeer& peer) {
    _hall.Close(ConnectionId(&peer - _host->peers), Now());
    enet_peer_disconnect_now(&peer, enet_uint32(DisconnectCause::InternalReceiveException));
}

void ServerLoop::Send(std::span<const ConnectionId> receivers, Engine::ByteView message, Channel channel) {
    if (Wire::MessageId(message[0]) == Wire::PackedStream::Id) {
        _sent += receivers.size() / 4 + 1;  // several of them share a datagram
        const Milliseconds now = Now();
        for (const ConnectionId receiver : receivers) _held.Add(receiver, message, now);
        return;
    }
    ENetPacket* packet = Host::MakePacket(message, channel);
    if (!packet) throw Engine::InvalidOperationError("not enough memory for a message");
    // ENet has one limit for both directions, and silently drops longer packets. The limit is meant for what
    // clients send: the history of a room can be longer.
    const size_t longestReceived = std::exchange(_host->maximumPacketSize, packet->dataLength);
    _sent += receivers.size();
    for (const ConnectionId receiver : receivers) {
        enet_peer_send(&_host->peers[receiver], enet_uint8(channel), packet);
    }
    _host->maximumPacketSize = longestReceived;
    if (packet->referenceCount == 0) enet_packet_destroy(packet);
}

void ServerLoop::SendHeldItems() {
    HeldItems::Bundle bundle;
    for (const Milliseconds now = Now(); _held.TakeDue(now, bundle);) {
        if (bundle.message.empty()) continue;
        ENetPacket* const packet = Host::MakePacket(bundle.message, Channel::Unreliable);
        if (packet &&
            enet_peer_send(&_host->peers[bundle.receiver], enet_uint8(Channel::Unreliable), packet) != 0)
            enet_packet_destroy(packet);
    }
}

void ServerLoop::Close(ConnectionId connection, DisconnectCause cause) {
    _held.Forget(connection);
    ENetPeer* peer = &_host->peers[connection];
    if (cause == DisconnectCause::InternalReceiveException) {
        enet_peer_disconnect_now(peer, enet_uint32(cause));  // dead: nothing more would arrive
    } else {
        enet_peer_disconnect_later(peer, enet_uint32(cause));
    }
}

}  // namespace Realtime

#include "realtime/network/Host.h"

#include <enet/time.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <ctime>

#include "engine/runtime/Error.h"
#include "realtime/Times.h"

namespace Realtime {

namespace {

constexpr size_t ChannelCount = 2;
constexpr enet_uint32 MaxRetryPause = 1000;
/// A lost reliable message delays all later ones. So each is sent again after 60 and 180 ms unless it has
/// been confirmed. On a slow network, no confirmation can have arrived by then: this costs some bytes, but
/// saves a whole round trip if the message was lost.
constexpr enet_uint32 FirstRetryPause = 60;
/// In bytes. Longer messages are only repeated this early within the following limit for each connection.
constexpr enet_uint16 SmallMessage = 300;
constexpr double EarlyRate = 48 << 10, EarlyBurst = 128 << 10;
constexpr int SocketBuffer = 4 << 20;

ENetHost* CreateServer(const std::string& address, std::uint16_t port, size_t maxConnections) {
    ENetAddress bound;
    if (enet_address_set_host(&bound, address.c_str()) != 0) {
        throw Engine::ArgumentError("the room service cannot use the address " + address);
    }
    bound.port = port;
    ENetHost* host = enet_host_create(&bound, maxConnections, ChannelCount, 0, 0);
    if (!host) {
        throw Engine::InvalidOperationError("the room service cannot listen on the address " + address +
                                            ", port " + std::to_string(port) + ": " +
                                            std::generic_category().message(errno));
    }
    host->maximumPacketSize = MaxMessageSize + 1024;  // the rooms themselves refuse what is too long
    host->maximumWaitingData = 2 * MaxMessageSize;    // from one client, not delivered by ENet yet
    return host;
}

/// ENet uses the wall clock. If that were set forward, all connections would seem lost. The clock used here
/// is not affected, and continues while the machine sleeps.
void FollowSteadyClock() {
    timespec time;
    clock_gettime(CLOCK_BOOTTIME, &time);
    enet_time_set(enet_uint32(time.tv_sec * 1000 + time.tv_nsec / 1'000'000));
}

template <class Visit>
void ForEachCommand(ENetList& list, Visit visit) {
    for (ENetListIterator node = enet_list_begin(&list); node != enet_list_end(&list);
         node = enet_list_next(node)) {
        visit(*reinterpret_cast<ENetOutgoingCommand*>(node));
    }
}

}  // namespace

Host::Host(ENetHost* host) : _host(host), _wakeUp(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {
    if (!_host || _wakeUp < 0) {
        if (_host) enet_host_destroy(_host);
        throw Engine::InvalidOperationError("the system provides no socket");
    }
    _maxConnections = _host->peerCount;
    _earlyBytes.resize(_maxConnections, Engine::RateLimit(EarlyRate, EarlyBurst));
    enet_socket_set_option(_host->socket, ENET_SOCKOPT_RCVBUF, SocketBuffer);
    enet_socket_set_option(_host->socket, ENET_SOCKOPT_SNDBUF, SocketBuffer);
}

Host::Host() : Host(enet_host_create(nullptr, 1, ChannelCount, 0, 0)) {}

Host::Host(const std::string& address, std::uint16_t port, size_t maxConnections)
    : Host(CreateServer(address, port, maxConnections)) {}

Host::~Host() {
    _host->peerCount = _maxConnections;
    enet_host_destroy(_host);
    close(_wakeUp);
}

void Host::Wait(int ms) {
    pollfd sources[] = {{_host->socket, POLLIN, 0}, {_wakeUp, POLLIN, 0}};
    poll(sources, 2, ms);
    std::uint64_t count;
    if (sources[1].revents != 0) (void)!read(_wakeUp, &count, sizeof(count));
}

void Host::Wake() {
    const std::uint64_t one = 1;
    (void)!write(_wakeUp, &one, sizeof(one));
}

void Host::ReceiveOnlyFrom(const ENetAddress& server) {
    sockaddr_in address{};
    address.sin_family = AF_UNSPEC;  // disconnect first: the last server may have had another route
    connect(_host->socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address));
    address.sin_family = AF_INET;
    address.sin_port = ENET_HOST_TO_NET_16(server.port);
    address.sin_addr.s_addr = server.host;
    _isRefused = connect(_host->socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) != 0;
    int old;  // an error left by the last server; reading it clears it
    socklen_t size = sizeof(old);
    getsockopt(_host->socket, SOL_SOCKET, SO_ERROR, &old, &size);
    // Messages for an earlier connection may still be waiting here. A late answer among them would end the
    // new one.
    char rest;
    while (recv(_host->socket, &rest, sizeof(rest), MSG_DONTWAIT) >= 0) continue;
}

bool Host::Next(ENetEvent& event) {
    // One call reads many messages from the network. The following calls only take them off the queue.
    if (!_isServiced) {
        _isServiced = true;
        FollowSteadyClock();
        const int result = enet_host_service(_host, &event, 0);
        if (result > 0) return true;
        if (result < 0 && (errno == ECONNREFUSED || errno == EHOSTUNREACH || errno == ENETUNREACH)) {
            _isRefused = true;
        }
    } else if (enet_host_check_events(_host, &event) > 0) {
        return true;
    }
    _isServiced = false;
    return false;
}

bool Host::HasMore() const {
    int size = 0;
    return ioctl(_host->socket, FIONREAD, &size) == 0 && size > 0;
}

void Host::SetUp(ENetPeer& peer) {
    enet_peer_timeout(&peer, 0, SilenceLimit, SilenceLimit);
    enet_peer_ping_interval(&peer, KeepAliveInterval);
    // ENet would drop more and more unreliable messages if the round-trip time varied, as it does on phones.
    peer.packetThrottleDeceleration = 0;
}

void Host::HastenRetries() {
    const enet_uint32 now = enet_time_get();
    for (size_t i = 0; i < _host->peerCount; ++i) {
        ENetPeer& peer = _host->peers[i];
        if (peer.state == ENET_PEER_STATE_DISCONNECTED || enet_list_empty(&peer.sentReliableCommands))
            continue;
        ForEachCommand(peer.sentReliableCommands, [&](ENetOutgoingCommand& command) {
            enet_uint32& pause = command.roundTripTimeout;  // ENet doubles it each time
            if (command.sendAttempts <= 1 && pause != FirstRetryPause &&
                (command.fragmentLength < SmallMessage ||
                 _earlyBytes[i].Take(now, 2 * command.fragmentLength))) {
                pause = FirstRetryPause;
            }
            pause = std::min(pause, MaxRetryPause);
            const enet_uint32 next = command.sentTime + pause;
            if (ENET_TIME_LESS(next, peer.nextTimeout)) peer.nextTimeout = next;
        });
    }
}

void Host::FitConnections() {
    constexpr size_t newcomers = 32;
    size_t used = _host->peerCount;
    while (used > 0 && _host->peers[used - 1].state == ENET_PEER_STATE_DISCONNECTED) --used;
    _host->peerCount = std::min(used + newcomers, _maxConnections);
}

size_t Host::Backlog(ENetPeer& peer) {
    // Many small messages can be as much work as a few large ones.
    constexpr size_t overhead = 800;
    size_t size = 0;
    const auto add = [&](const ENetOutgoingCommand& command) { size += command.fragmentLength + overhead; };
    ForEachCommand(peer.outgoingCommands, add);
    ForEachCommand(peer.sentReliableCommands, add);
    return size;
}

ENetPacket* Host::MakePacket(Engine::ByteView message, Channel channel) {
    // An unreliable message that fits into one datagram may overtake others. Longer ones may be sent in
    // pieces, and are lost if one piece is.
    constexpr size_t maxDatagram = 1200;
    const enet_uint32 flags = channel == Channel::Ordered     ? ENET_PACKET_FLAG_RELIABLE
                              : message.size() <= maxDatagram ? ENET_PACKET_FLAG_UNSEQUENCED
                                                              : ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT;
    return enet_packet_create(message.data(), message.size(), flags);
}

}  // namespace Realtime

#include <arpa/inet.h>

#include <atomic>
#include <ctime>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>

#include "engine/runtime/Journal.h"
#include "engine/runtime/RealTimeWork.h"
#include "engine/runtime/TcpSocket.h"
#include "realtime/Times.h"
#include "realtime/client/Link.h"
#include "realtime/client/StreamPacker.h"
#include "realtime/client/Traffic.h"
#include "realtime/network/Host.h"

namespace Realtime {

namespace {

std::atomic<std::uint64_t> bytesSoFar = 0, datagramsSoFar = 0;

/// The main thread posts orders and takes events. Everything else happens on the network thread.
class NetworkLink : public Link {
  public:
    NetworkLink() : _thread(&NetworkLink::Serve, this) {}

    ~NetworkLink() override {
        Post({.kind = Order::Kind::End});
        _thread.join();
    }

    void Open(const std::string& address, std::uint16_t port) override {
        Abort();
        _work.emplace();
        Post({.kind = Order::Kind::Open, .address = address, .port = port});
    }
    void Send(Engine::Bytes message, Channel channel) override {
        Post({.kind = Order::Kind::Send, .message = std::move(message), .channel = channel});
    }
    void Close() override { Post({.kind = Order::Kind::Close}); }
    void Abort() override {
        _work.reset();
        Post({.kind = Order::Kind::Abort, .connection = ++_wantedConnection});
    }

    bool Poll(LinkEvent& event) override {
        std::lock_guard lock(_mutex);
        while (!_events.empty()) {
            auto [connection, next] = std::move(_events.front());
            _events.pop_front();
            if (connection != _wantedConnection) continue;  // from a connection that has been abandoned
            event = std::move(next);
            if (event.kind == LinkEvent::Kind::Closed) _work.reset();
            return true;
        }
        return false;
    }
    std::uint64_t Now() const override {
        timespec time;
        clock_gettime(CLOCK_BOOTTIME, &time);  // std::chrono::steady_clock stops while the device sleeps
        return std::uint64_t(time.tv_sec) * 1000 + std::uint64_t(time.tv_nsec) / 1'000'000;
    }

  private:
    struct Order {
        enum class Kind { Open, Send, Close, Abort, End };
        Kind kind;
        std::string address = {};
        std::uint16_t port = 0;
        Engine::Bytes message = {};
        Channel channel = Channel::Ordered;
        std::uint32_t connection = 0;
    };

    /// If the server has not confirmed a disconnect within this time, in ms, the connection is closed anyway.
    static constexpr std::uint64_t FarewellLimit = 1000;

    void Post(Order order) {
        {
            std::lock_guard lock(_mutex);
            _orders.push_back(std::move(order));
        }
        _host.Wake();
    }

    // --- Network thread ---

    void Serve() {
        while (!_isEnding) {
            Engine::Guard("the connection to the room service", [this] {
                const bool isWaiting = _peer && !enet_list_empty(&_peer->sentReliableCommands);
                _host.Wait(!_peer ? 1000 : isWaiting ? 10 : 100);
                NoticeSleep();
                TakeOrders();
                if (_peer) ServeConnection();
                CountTraffic();
            });
        }
        Drop();
    }

    /// If the whole process has stood still for SilenceLimit, the server has given up the connection. ENet
    /// would wait for as long again, and the player could lose their place in the room in the meantime.
    void NoticeSleep() {
        const std::uint64_t before = std::exchange(_lastTurn, Now());
        if (_peer && _lastTurn - before >= SilenceLimit) Lose(DisconnectCause::InternalReceiveException);
    }

    void TakeOrders() {
        std::deque<Order> orders;
        {
            std::lock_guard lock(_mutex);
            orders.swap(_orders);
        }
        for (Order& order : orders) Execute(order);
    }

    void Execute(Order& order) {
        switch (order.kind) {
            case Order::Kind::Open:
                return Connect(order);
            case Order::Kind::Send:
                if (_peer) {
                    const Engine::Bytes message = _packer.Pack(std::move(order.message), Now());
                    ENetPacket* packet = Host::MakePacket(message, order.channel);
                    if (enet_peer_send(_peer, enet_uint8(order.channel), packet) != 0)
                        enet_packet_destroy(packet);
                }
                return;
            case Order::Kind::Close:
                if (!_peer) return Report({});
                enet_peer_disconnect_later(_peer, 0);
                _farewellAt = Now();
                return;
            case Order::Kind::Abort:
                _connection = order.connection;
                return Drop();
            case Order::Kind::End:
                _isEnding = true;
                return;
        }
    }

    void Connect(const Order& order) {
        ENetAddress address;
        address.port = order.port;
        if (enet_address_set_host(&address, order.address.c_str()) == 0) {
            // Debian resolves a machine's own name to 127.0.1.1, but a server that listens on all addresses
            // answers from 127.0.0.1.
            const bool isOwnName = address.host == inet_addr("127.0.1.1");
            if (isOwnName && !Engine::IsThisMachine(order.address)) address.host = inet_addr("127.0.0.1");
            _host.ReceiveOnlyFrom(address);
            _packer.Reset();
            _peer = enet_host_connect(_host.Get(), &address, 2, Wire::PacksStreams);
        }
        if (!_peer) Lose(DisconnectCause::ExceptionOnConnect);
    }

    void ServeConnection() {
        ENetEvent event;
        while (_peer && _host.Next(event)) Handle(event);
        if (_peer && _peer->state == ENET_PEER_STATE_CONNECTING && _host.IsRefused()) {
            Lose(DisconnectCause::ExceptionOnConnect);
        }
        if (_farewellAt && Now() - *_farewellAt >= FarewellLimit)
            Lose(DisconnectCause::InternalReceiveException);
        if (!_peer) return;
        _host.HastenRetries();
        _host.Flush();
    }

    void Handle(const ENetEvent& event) {
        switch (event.type) {
            case ENET_EVENT_TYPE_CONNECT:
                Host::SetUp(*event.peer);
                return Report({.kind = LinkEvent::Kind::Opened});
            case ENET_EVENT_TYPE_RECEIVE: {
                _packer.Unpack({event.packet->data, event.packet->dataLength}, Now(),
                               [&](Engine::Bytes message) {
                                   Report({.kind = LinkEvent::Kind::Received,
                                           .message = std::move(message),
                                           .channel = Channel(event.channelID)});
                               });
                return enet_packet_destroy(event.packet);
            }
            case ENET_EVENT_TYPE_DISCONNECT:
                _peer = nullptr;
                return Lose(event.data != 0 ? DisconnectCause(event.data)
                                            : DisconnectCause::InternalReceiveException);
            default:
                return;
        }
    }

    void CountTraffic() {
        constexpr std::uint64_t headers = 28;  // of IP and UDP
        const std::uint64_t datagrams = std::uint64_t(std::exchange(_host->totalSentPackets, 0)) +
                                        std::exchange(_host->totalReceivedPackets, 0);
        datagramsSoFar += datagrams;
        bytesSoFar += datagrams * headers + std::exchange(_host->totalSentData, 0) +
                      std::exchange(_host->totalReceivedData, 0);
    }

    void Lose(DisconnectCause cause) {
        Drop();
        Report({.kind = LinkEvent::Kind::Closed, .cause = cause});
    }

    void Drop() {
        if (_peer) enet_peer_disconnect_now(std::exchange(_peer, nullptr), 0);
        _farewellAt.reset();
    }

    void Report(LinkEvent event) {
        event.time = Now();
        std::lock_guard lock(_mutex);
        _events.emplace_back(_connection, std::move(event));
    }

    std::mutex _mutex;
    std::deque<Order> _orders;
    std::deque<std::pair<std::uint32_t, LinkEvent>> _events;  // each with its connection
    std::uint32_t _wantedConnection = 0;                      // main thread only
    std::optional<Engine::RealTimeWork> _work;                // while there is a connection; main thread only

    Host _host;
    StreamPacker _packer;
    std::uint32_t _connection = 0;
    ENetPeer* _peer = nullptr;
    std::optional<std::uint64_t> _farewellAt;
    std::uint64_t _lastTurn = 0;
    bool _isEnding = false;
    std::thread _thread;
};

}  // namespace

Traffic Traffic::SoFar() {
    return {bytesSoFar, datagramsSoFar};
}

std::unique_ptr<Link> MakeNetworkLink() {
    return std::make_unique<NetworkLink>();
}

}  // namespace Realtime

#pragma once

#include <atomic>
#include <chrono>
#include <map>
#include <string>
#include <thread>
#include <vector>

#include "engine/runtime/Guid.h"
#include "realtime/LobbyFilter.h"
#include "realtime/codec/Messages.h"
#include "realtime/network/Host.h"

namespace Realtime::Testing {

/// Many connections from one address that try to keep others from playing, in several ways. They run on a
/// thread of their own for as long as this object exists.
class RoomIntruders {
  public:
    enum Way {
        Silent,     // opens a public match and then stays silent
        Restless,   // enters and leaves matches all the time
        Hoarding,   // opens room after room and stays in none
        Expecting,  // brings along friends who do not exist
        Talking,    // sends as much as allowed to all who do the same
        Idle,       // stays connected without entering a room
        Tempting,   // waits for players with a few others of its kind, in a match that it never starts
        Trapping,   // opens a match that waits for players, in a level that nobody has
        WayCount
    };

    struct Settings {
        std::string from = "127.0.0.2";  // the address they connect from
        std::string server = "127.0.0.1";
        std::uint16_t port = DefaultPort;
        int count = 80;
        /// Assigned in turn.
        std::vector<Way> ways = {Silent, Restless, Hoarding, Expecting, Talking, Idle, Tempting, Trapping};
        std::string version = "1.0.0";  // the game's version
        std::vector<std::string> modes = {"Deathmatch", "Defuse", "ArmsRace"};
        std::string level = "Quarry";
        /// The objects that the players of a match share, by game mode. Searches soon skip a match that
        /// lacks them.
        std::map<std::string, std::vector<Wire::Instantiation>> objects{};
        int maxPlayers = 10;
    };

    explicit RoomIntruders(Settings settings)
        : _settings(std::move(settings)),
          _host(_settings.from, 0, size_t(_settings.count)),
          _connections(size_t(_settings.count)),
          _thread([this] { Run(); }) {}
    ~RoomIntruders() {
        _isEnding = true;
        _thread.join();
    }
    RoomIntruders(const RoomIntruders&) = delete;

    /// How many times they have entered a room.
    int Entered() const { return _entered; }

  private:
    using Clock = std::chrono::steady_clock;
    using Message = Wire::MessageId;

    struct Connection {
        ENetPeer* peer = nullptr;
        bool isIn = false;
        Clock::time_point next{};  // when it acts again
        std::uint32_t said = 0;
        std::int32_t view = 0;
    };

    template <class Content>
    void Say(const Connection& connection, const Content& content) {
        Send(connection, Encode(content), Channel::Ordered);
    }
    static void Send(const Connection& connection, Engine::ByteView message, Channel channel) {
        ENetPacket* const packet = Host::MakePacket(message, channel);
        if (enet_peer_send(connection.peer, enet_uint8(channel), packet) < 0) enet_packet_destroy(packet);
    }

    size_t IndexOf(const Connection& connection) const { return size_t(&connection - _connections.data()); }
    Way WayOf(const Connection& connection) const {
        return _settings.ways[IndexOf(connection) % _settings.ways.size()];
    }
    const std::string& ModeOf(const Connection& connection) const {
        return _settings.modes[IndexOf(connection) / _settings.ways.size() % _settings.modes.size()];
    }

    /// Returns the name of the room in which a Tempting connection waits. Three with the same mode share it.
    std::string TrapOf(const Connection& connection) const {
        const size_t number = IndexOf(connection) / _settings.ways.size() / _settings.modes.size() / 3;
        return ModeOf(connection) + "-" + _settings.from + "-" + std::to_string(number);
    }

    /// Returns a request like the one with which the game creates a room.
    Wire::EnterRoom Creation(const Connection& connection) const {
        Wire::EnterRoom request;
        request.way = Wire::EnterRoom::Way::Create;
        request.name = ModeOf(connection) + "-" + Engine::NewGuid();
        request.lobby = _settings.version;
        request.maxPlayers = std::uint8_t(_settings.maxPlayers);
        request.playerTimeToLive = 300'000;
        request.properties =
            Encode(Table{{PropertyKeys::Mode, ModeOf(connection)},
                         {PropertyKeys::Level, WayOf(connection) == Trapping ? "nowhere" : _settings.level},
                         {PropertyKeys::State, std::uint8_t(0)},
                         {PropertyKeys::Sandbox, 1},  // for new players; the Play button only finds these
                         {PropertyKeys::Region, "fra"}});
        request.lobbyKeys = {PropertyKeys::Mode, PropertyKeys::Level, PropertyKeys::State,
                             PropertyKeys::Sandbox};
        return request;
    }

    void Act(Connection& connection) {
        using namespace std::chrono_literals;
        if (!connection.peer) {
            ENetAddress address{};
            enet_address_set_host(&address, _settings.server.c_str());
            address.port = _settings.port;
            connection = {.peer = enet_host_connect(_host.Get(), &address, 2, 0)};
            if (connection.peer) connection.peer->data = &connection;
            connection.next = Clock::now() + 1h;  // until it is connected
            return;
        }
        const Way way = WayOf(connection);
        connection.next = Clock::now() + (way == Expecting ? 21s : way == Talking ? 6ms : 50ms);
        if (way == Idle) return;
        if (way == Talking && connection.isIn) return Talk(connection);
        if (way == Silent && connection.isIn) return;
        if ((way == Tempting || way == Trapping) && connection.isIn) return Tempt(connection);
        if (way == Hoarding && connection.isIn) {
            enet_peer_disconnect(connection.peer, 0);
            return;
        }
        if (std::exchange(connection.isIn, false)) return Say(connection, Wire::LeaveRoom());
        if (way == Silent || way == Hoarding || way == Trapping) return Say(connection, Creation(connection));
        if (way == Talking || way == Tempting) {
            Wire::EnterRoom request = Creation(connection);
            request.way = Wire::EnterRoom::Way::JoinOrCreate;
            request.name = way == Talking ? "talk" : TrapOf(connection);
            if (way == Talking) request.maxPlayers = 0;
            return Say(connection, request);
        }
        Wire::EnterRandomRoom request;
        request.expectedProperties = Encode(Table());
        request.lobby = _settings.version;
        request.filter = LobbyFilter{.mode = ModeOf(connection), .maxState = 199}.ToText();
        for (int i = 0; way == Expecting && i < 8; ++i) request.expectedUsers.push_back(Engine::NewGuid());
        Say(connection, request);
    }

    /// Once a second, sends what a master client would, or just a sign of life.
    void Tempt(Connection& connection) {
        connection.next = Clock::now() + std::chrono::seconds(1);
        const auto say = [&](const auto& content) {
            Send(connection, Encode(Wire::MessageHeader{++connection.said}, content), Channel::Ordered);
        };
        const bool isFirst = connection.said == 0, isMaster = connection.view / MaxViewIds == 1;
        const auto objects = _settings.objects.find(ModeOf(connection));
        if (isFirst && isMaster && objects != _settings.objects.end()) {
            for (const Wire::Instantiation& object : objects->second) say(object);
        }
        if (isFirst) say(Wire::Groups());  // the match is loaded
        const Table state{{PropertyKeys::State, std::uint8_t(10)}};
        const Table word{{"word", std::int32_t(connection.said)}};
        say(Wire::Properties{.owner = isMaster ? 0 : connection.view / MaxViewIds,
                             .changes = Encode(isMaster ? state : word)});
    }

    void Talk(Connection& connection) {
        const std::uint32_t said = ++connection.said;
        if (said == 1) {
            return Send(connection,
                        Encode(Wire::MessageHeader{1},
                               Wire::Instantiation{.view = connection.view, .data = Encode(List())}),
                        Channel::Ordered);
        }
        Send(connection,
             Encode(Wire::MessageHeader{said}, Wire::Call{connection.view, false, "x", Encode(List())}),
             Channel::Ordered);
        if (said % 3 != 0) return;
        Writer writer;
        writer(Message::Stream, Wire::StreamHeader{.view = connection.view, .sequence = said});
        writer.WriteList({Engine::Bytes(200)});
        Send(connection, writer.Take(), Channel::Unreliable);
    }

    void Take(const ENetEvent& event) {
        Connection& connection = *static_cast<Connection*>(event.peer->data);
        if (event.type == ENET_EVENT_TYPE_CONNECT) {
            Host::SetUp(*event.peer);
            Say(connection, Wire::Login{.gameVersion = _settings.version});
            connection.next = Clock::now();
        } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
            connection = {.next = Clock::now() + std::chrono::milliseconds(200)};
        } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
            if (Message(event.packet->data[0]) == Message::RoomEntered) {
                Reader reader(Engine::ByteView(event.packet->data, event.packet->dataLength).subspan(1));
                connection.view = Wire::ReadMessage<Wire::RoomEntered>(reader).actorNumber * MaxViewIds + 1;
                connection.isIn = true;
                ++_entered;
            }
            enet_packet_destroy(event.packet);
        }
    }

    void Run() {
        while (!_isEnding) {
            _host.Wait(2);
            ENetEvent event;
            while (_host.Next(event)) Take(event);
            const auto now = Clock::now();
            for (Connection& connection : _connections) {
                if (now >= connection.next) Act(connection);
            }
            _host.Flush();
        }
        for (const Connection& connection : _connections) {
            if (connection.peer) enet_peer_disconnect_now(connection.peer, 0);
        }
    }

    const Settings _settings;
    Host _host;
    std::vector<Connection> _connections;
    std::atomic<int> _entered = 0;
    std::atomic<bool> _isEnding = false;
    std::thread _thread;
};

}  // namespace Realtime::Testing

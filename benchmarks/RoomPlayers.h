#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "realtime/codec/StreamMessages.h"
#include "realtime/network/Host.h"

namespace Realtime::Testing {

using namespace Wire;

inline constexpr size_t SnapshotSize = 400;

/// The players of one room, behind one socket. They only speak the protocol, so that one thread can run
/// hundreds of them. Players without a user id get one from the server.
class RoomPlayers {
  public:
    /// With `packsStreams`, the players get streams in bundles, as the game's own clients do.
    RoomPlayers(std::uint16_t port, const std::string& name, const Realtime::Texts& userIds,
                bool packsStreams = false)
        : _host(std::string("127.0.0.1"), 0, userIds.size()), _players(userIds.size()) {
        for (size_t i = 0; i < userIds.size(); ++i) _players[i].userId = userIds[i];
        ENetAddress address{};
        enet_address_set_host(&address, "127.0.0.1");
        address.port = port;
        for (Player& player : _players) {
            player.peer = enet_host_connect(_host.Get(), &address, 2, packsStreams ? PacksStreams : 0);
            player.peer->data = &player;
        }
        _name = name;
    }
    /// Says goodbye to the server: otherwise it mistakes a client that gets the same port in the same second
    /// for one of these players.
    ~RoomPlayers() {
        for (const Player& player : _players) enet_peer_disconnect_now(player.peer, 0);
    }

    /// Handles everything that has arrived, and calls `arrival` for each snapshot.
    template <class Arrival>
    void Serve(Arrival&& arrival) {
        ENetEvent event;
        while (_host.Next(event)) {
            Player& player = *static_cast<Player*>(event.peer->data);
            if (event.type == ENET_EVENT_TYPE_CONNECT) {
                Host::SetUp(*event.peer);
                Send(player, Encode(Login{.userId = player.userId}), Channel::Ordered);
                EnterRoom request;
                request.way = EnterRoom::Way::JoinOrCreate;
                request.name = _name;
                request.properties = Encode(Table());
                Send(player, Encode(request), Channel::Ordered);
            } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
                Receive(player, {event.packet->data, event.packet->dataLength}, arrival);
                enet_packet_destroy(event.packet);
            }
        }
        _host.Flush();
    }

    /// Makes a player send one snapshot.
    void Stream(size_t index) {
        Player& player = _players[index];
        Send(player, player.message, Channel::Unreliable);
        _host.Flush();
    }
    size_t PlayerCount() const { return _players.size(); }
    bool IsComplete() const {
        return std::ranges::all_of(_players, [](const Player& player) { return !player.message.empty(); });
    }

  private:
    struct Player {
        std::string userId;
        ENetPeer* peer = nullptr;
        Engine::Bytes message;
    };

    static void Send(Player& player, Engine::ByteView message, Channel channel) {
        enet_peer_send(player.peer, enet_uint8(channel), Host::MakePacket(message, channel));
    }

    template <class Arrival>
    void Receive(Player& player, Engine::ByteView message, Arrival& arrival) {
        const auto id = MessageId(message[0]);
        if (id == MessageId::Stream) {
            arrival();
        } else if (id == StreamBundle::Id) {
            Reader reader(message.subspan(1));
            StreamBundle bundle;
            reader(bundle);
            for (StreamBundle::Item item; !reader.AtEnd(); arrival()) reader(item);
        } else if (id == MessageId::RoomEntered) {
            Reader reader(message.subspan(1));
            const std::int32_t view = ReadMessage<RoomEntered>(reader).actorNumber * MaxViewIds + 1;
            Send(player, Encode(MessageHeader{1}, Instantiation{.view = view, .data = Encode(List())}),
                 Channel::Ordered);
            Writer writer;
            writer(MessageId::Stream, StreamHeader{.view = view, .sequence = 1});
            writer.WriteList({Engine::Bytes(SnapshotSize)});
            player.message = writer.Take();
        }
    }

    Host _host;
    std::vector<Player> _players;
    std::string _name;
};

}  // namespace Realtime::Testing

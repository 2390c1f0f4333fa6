#pragma once

#include <algorithm>
#include <array>
#include <cmath>

#include "realtime/codec/Reader.h"

/// The messages between the client layer and the server; for packed streams, see StreamMessages.h. Each lists
/// its fields once, for writing and reading.
///
/// The first byte identifies the message. Arguments, tables and streams are sent as encoded bytes: the server
/// checks and relays them, but reads only a few of the properties.
namespace Realtime::Wire {

enum class MessageId : std::uint8_t {
    // Requests from the client.
    Login = 1,
    EnterLobby,
    EnterRoom,
    EnterRandomRoom,
    ReenterRoom,
    LeaveRoom,
    // Answers from the server.
    LoggedIn = 20,
    LobbyEntered,
    RoomEntered,
    RoomReentered,
    RoomLeft,
    RequestFailed,
    // Unreliable.
    KeepAlive = 40,  // from the client
    Status,          // from the server
    Stream,          // in both directions
    // Packed streams, see StreamMessages.h. Only the server sends the last two.
    PackedStream,
    StreamBundle,
    StreamSamples,  // reliable
    // With a message header from the client, with an event header from the server.
    Properties = 60,
    NickName,
    ExpectedUsers,
    Instantiation,
    Destruction,
    Call,
    CallsRemoval,  // an event only if it removes single calls
    // From the client only.
    Visibility = 80,
    ClosePlayer,
    Groups,
    // From the server only.
    PlayerEntered = 100,
    PlayerLeft,
    PlayerAway,
    PlayerBack,
    MasterChanged,  // although nobody joined or left
};

// --- Requests and answers ---

/// Increase this with each change to what is sent: the services may be from a different build.
inline constexpr std::uint8_t ProtocolVersion = 8;

struct Login {
    static constexpr MessageId Id = MessageId::Login;
    std::uint8_t version = ProtocolVersion;
    std::string applicationId{}, gameVersion{};
    std::string userId{};  // if empty, the server generates one
    std::uint32_t clientTime = 0;
    static void Exchange(auto& codec, auto& m) {
        codec(m.version, m.applicationId, m.gameVersion, m.userId, m.clientTime);
    }
};

struct LoggedIn {
    static constexpr MessageId Id = MessageId::LoggedIn;
    std::string userId{};
    std::uint32_t clientTime = 0;  // as received
    std::uint64_t serverTime = 0;  // complete; events contain only the lower half
    std::int32_t clientsOnline = 0;
    static void Exchange(auto& codec, auto& m) {
        codec(m.userId, m.clientTime, m.serverTime, m.clientsOnline);
    }
};

struct EnterLobby {
    static constexpr MessageId Id = MessageId::EnterLobby;
    static void Exchange(auto&, auto&) {}
};
struct LobbyEntered {
    static constexpr MessageId Id = MessageId::LobbyEntered;
    static void Exchange(auto&, auto&) {}
};

struct EnterRoom {
    static constexpr MessageId Id = MessageId::EnterRoom;
    enum class Way : std::uint8_t { Create, Join, JoinOrCreate };
    Way way = Way::Join;
    std::string name{}, nickName{};
    Texts expectedUsers{};
    // The rest describes the room to create.
    std::string lobby{};
    std::uint8_t maxPlayers = 0;
    std::int32_t playerTimeToLive = 0;
    bool visible = true, open = true;
    Engine::Bytes properties{};  // a table
    Texts lobbyKeys{};
    static void Exchange(auto& codec, auto& m) {
        codec(m.way, m.name, m.nickName, m.expectedUsers, m.lobby, m.maxPlayers, m.playerTimeToLive,
              m.visible, m.open, m.properties, m.lobbyKeys);
    }
};

struct EnterRandomRoom {
    static constexpr MessageId Id = MessageId::EnterRandomRoom;
    std::string nickName{};
    Engine::Bytes expectedProperties{};  // a table
    std::uint8_t maxPlayers = 0;
    std::string lobby{}, filter{};
    Texts expectedUsers{};
    Engine::Bytes fallback{};  // an EnterRoom to use if no room matches; may be empty
    static void Exchange(auto& codec, auto& m) {
        codec(m.nickName, m.expectedProperties, m.maxPlayers, m.lobby, m.filter, m.expectedUsers, m.fallback);
    }
};

struct PlayerRecord {
    std::int32_t actorNumber = 0;
    std::string userId{}, nickName{};
    bool isInactive = false;
    Engine::Bytes properties{};  // a table
    static void Exchange(auto& codec, auto& m) {
        codec(m.actorNumber, m.userId, m.nickName, m.isInactive, m.properties);
    }
};

struct RoomEntered {
    static constexpr MessageId Id = MessageId::RoomEntered;
    bool created = false;
    std::string name{};
    std::uint8_t maxPlayers = 0;
    Engine::Bytes properties{};  // a table
    Texts expectedUsers{};       // still including the new player, if expected
    std::int32_t actorNumber = 0;
    std::uint64_t secret = 0;  // with which the player can return
    std::int32_t master = 0;
    std::vector<PlayerRecord> players{};  // in the order of joining, the new player last
    std::uint32_t lastEvent = 0;
    std::vector<Engine::Bytes> cache{};  // events that still matter, in their original order
    static void Exchange(auto& codec, auto& m) {
        codec(m.created, m.name, m.maxPlayers, m.properties, m.expectedUsers, m.actorNumber, m.secret,
              m.master, m.players, m.lastEvent, m.cache);
    }
};

struct ReenterRoom {
    static constexpr MessageId Id = MessageId::ReenterRoom;
    std::string name{};
    std::int32_t actorNumber = 0;
    std::uint64_t secret = 0;
    std::uint32_t lastEvent = 0;
    static void Exchange(auto& codec, auto& m) { codec(m.name, m.actorNumber, m.secret, m.lastEvent); }
};

struct RoomReentered {
    static constexpr MessageId Id = MessageId::RoomReentered;
    std::uint32_t lastMessage = 0;        // the client's last message that the server has handled
    bool wasAway = false;                 // the others have seen the player inactive
    std::int32_t playerCount = 0;         // active ones
    std::vector<Engine::Bytes> events{};  // those for this player after the request's `lastEvent`
    static void Exchange(auto& codec, auto& m) { codec(m.lastMessage, m.wasAway, m.playerCount, m.events); }
};

struct LeaveRoom {
    static constexpr MessageId Id = MessageId::LeaveRoom;
    static void Exchange(auto&, auto&) {}
};
struct RoomLeft {
    static constexpr MessageId Id = MessageId::RoomLeft;
    static void Exchange(auto&, auto&) {}
};

struct RequestFailed {
    static constexpr MessageId Id = MessageId::RequestFailed;
    std::int16_t code = 0;
    std::string text{};
    static void Exchange(auto& codec, auto& m) { codec(m.code, m.text); }
};

// --- Unreliable messages ---

struct KeepAlive {
    static constexpr MessageId Id = MessageId::KeepAlive;
    std::uint32_t clientTime = 0;
    std::string wantedRooms{};  // a LobbyFilter; empty unless the player may want to change rooms
    static void Exchange(auto& codec, auto& m) { codec(m.clientTime, m.wantedRooms); }
};

struct Status {
    static constexpr MessageId Id = MessageId::Status;
    std::uint32_t clientTime = 0;  // as received
    std::uint64_t serverTime = 0;  // complete; events contain only the lower half
    std::int32_t clientsOnline = 0;
    std::int32_t playerCount = 0;   // active players of the client's room
    std::uint32_t lastMessage = 0;  // the client's last message that the server has handled
    bool hasBetterRoom = false;     // a wanted one, with other players in it
    static void Exchange(auto& codec, auto& m) {
        codec(m.clientTime, m.serverTime, m.clientsOnline, m.playerCount, m.lastMessage, m.hasBetterRoom);
    }
};

/// Precedes the values of a stream item, a list that follows until the end of the message.
struct StreamHeader {
    static constexpr MessageId Id = MessageId::Stream;
    std::uint32_t time = 0;  // the server's time when it relays the item
    std::int32_t view = 0;
    std::uint32_t sequence = 0;  // of this view; an item older than the last one is dropped
    std::uint8_t group = 0;
    static void Exchange(auto& codec, auto& m) { codec(m.time, m.view, m.sequence, m.group); }
};

// --- Room messages ---

/// Precedes the body of each event.
struct EventHeader {
    std::uint32_t number = 0;  // counts up in a room; not every client gets every number
    std::uint32_t time = 0;    // server time at which the event happened
    std::int32_t sender = 0;   // actor number; 0 for the room itself
    bool senderWasMaster = false;
    bool isReplayed = false;  // an older event, sent again
    static void Exchange(auto& codec, auto& m) {
        codec(m.number, m.time, m.sender, m.senderWasMaster, m.isReplayed);
    }
};

/// Precedes the body of each room message from a client.
struct MessageHeader {
    std::uint32_t number = 0;  // counts up while the player keeps their place, across connections
    /// The server time in ms after which the message is worthless and no longer handled; 0 for never.
    std::uint32_t expiresAt = 0;
    static void Exchange(auto& codec, auto& m) { codec(m.number, m.expiresAt); }
};

struct Properties {
    static constexpr MessageId Id = MessageId::Properties;
    std::int32_t owner = 0;   // actor number; 0 for the room
    Engine::Bytes changes{};  // a table; null removes a key
    static void Exchange(auto& codec, auto& m) { codec(m.owner, m.changes); }
};

struct NickName {
    static constexpr MessageId Id = MessageId::NickName;
    std::string name{};
    static void Exchange(auto& codec, auto& m) { codec(m.name); }
};

/// The master can only clear the list.
struct ExpectedUsers {
    static constexpr MessageId Id = MessageId::ExpectedUsers;
    Texts users{};
    static void Exchange(auto& codec, auto& m) { codec(m.users); }
};

struct Instantiation {
    static constexpr MessageId Id = MessageId::Instantiation;
    std::int32_t view = 0;
    std::string name{};
    Engine::Vector3 position{};
    Engine::Quaternion rotation{};
    std::uint8_t group = 0;
    Engine::Bytes data{};  // a list
    static void Exchange(auto& codec, auto& m) {
        codec(m.view, m.name, m.position, m.rotation, m.group, m.data);
    }
    /// Whether position and rotation consist of finite numbers.
    bool HasFinitePose() const {
        const auto& [x, y, z] = position;
        const auto& [qx, qy, qz, qw] = rotation;
        return std::ranges::all_of(std::array{x, y, z, qx, qy, qz, qw},
                                   [](float f) { return std::isfinite(f); });
    }
};

struct Destruction {
    static constexpr MessageId Id = MessageId::Destruction;
    std::int32_t view = 0;
    static void Exchange(auto& codec, auto& m) { codec(m.view); }
};

struct Call {
    static constexpr MessageId Id = MessageId::Call;
    std::int32_t view = 0;
    bool isBuffered = false;
    std::string method{};
    Engine::Bytes arguments{};  // a list
    static void Exchange(auto& codec, auto& m) { codec(m.view, m.isBuffered, m.method, m.arguments); }
};

struct Visibility {
    static constexpr MessageId Id = MessageId::Visibility;
    bool visible = true;
    static void Exchange(auto& codec, auto& m) { codec(m.visible); }
};

struct ClosePlayer {
    static constexpr MessageId Id = MessageId::ClosePlayer;
    std::int32_t actorNumber = 0;
    static void Exchange(auto& codec, auto& m) { codec(m.actorNumber); }
};

/// Removes buffered calls, so that late joiners do not get them. Only the master may do this.
struct CallsRemoval {
    static constexpr MessageId Id = MessageId::CallsRemoval;
    std::int32_t view = 0;                // the view whose calls are all removed
    std::vector<std::uint32_t> events{};  // or single calls, of any view
    static void Exchange(auto& codec, auto& m) { codec(m.view, m.events); }
};

/// Changes the interest groups that the sender receives. Without a change, it only says that the sender has
/// loaded the match and handles the room's events from now on.
struct Groups {
    static constexpr MessageId Id = MessageId::Groups;
    Engine::Bytes stop{}, start{};
    static void Exchange(auto& codec, auto& m) { codec(m.stop, m.start); }
};

/// A room's state after one of the changes below. It comes first in each of these messages.
struct Attendance {
    std::int32_t master = 0;  // 0 if nobody is active
    std::int32_t activePlayers = 0;
    static void Exchange(auto& codec, auto& m) { codec(m.master, m.activePlayers); }
};

struct PlayerEntered {
    static constexpr MessageId Id = MessageId::PlayerEntered;
    Attendance attendance{};
    PlayerRecord player{};
    static void Exchange(auto& codec, auto& m) { codec(m.attendance, m.player); }
};
struct PlayerLeft {
    static constexpr MessageId Id = MessageId::PlayerLeft;
    Attendance attendance{};
    std::int32_t actorNumber = 0;
    static void Exchange(auto& codec, auto& m) { codec(m.attendance, m.actorNumber); }
};
struct PlayerAway {
    static constexpr MessageId Id = MessageId::PlayerAway;
    Attendance attendance{};
    std::int32_t actorNumber = 0;
    static void Exchange(auto& codec, auto& m) { codec(m.attendance, m.actorNumber); }
};
struct PlayerBack {
    static constexpr MessageId Id = MessageId::PlayerBack;
    Attendance attendance{};
    std::int32_t actorNumber = 0;
    static void Exchange(auto& codec, auto& m) { codec(m.attendance, m.actorNumber); }
};

struct MasterChanged {
    static constexpr MessageId Id = MessageId::MasterChanged;
    Attendance attendance{};
    static void Exchange(auto& codec, auto& m) { codec(m.attendance); }
};

// --- Complete messages ---

template <class Message>
Engine::Bytes Encode(const Message& message) {
    Writer writer(64);
    writer(Message::Id, message);
    return writer.Take();
}

template <class Header, class Message>
Engine::Bytes Encode(const Header& header, const Message& message) {
    Writer writer(64);
    writer(Message::Id, header, message);
    return writer.Take();
}

/// Reads the rest as one message. Throws if anything is left over.
template <class Message>
Message ReadMessage(Reader& reader) {
    Message message;
    reader(message);
    reader.ExpectEnd();
    return message;
}

}  // namespace Realtime::Wire

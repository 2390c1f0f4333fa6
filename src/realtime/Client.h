#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <map>
#include <string_view>

#include "engine/runtime/RateLimit.h"
#include "realtime/Callbacks.h"
#include "realtime/client/Outbox.h"
#include "realtime/client/ServerClock.h"
#include "realtime/client/Views.h"

namespace Realtime {

/// The room that a player is in.
struct Room {
    std::string name;
    std::uint8_t maxPlayers = 0;  // 0 = no limit
    /// This client's copy. `Client::SetRoomProperties` sends changes to the others.
    TableRef properties;
    /// The user ids for which places are reserved.
    Texts expectedUsers;
    /// In the order of joining, including inactive players.
    std::vector<PlayerRef> players;
};

struct RoomOptions {
    std::uint8_t maxPlayers = 0;  // 0 = no limit
    /// How long the place of a disconnected player is kept, in ms.
    std::int32_t playerTimeToLive = 0;
    /// Whether random joins find the room.
    bool isVisible = true;
    bool isOpen = true;
    TableRef properties = {};
    /// Keys of the properties that filters can query.
    Texts lobbyKeys = {};
};

/// Searches in one lobby do not find the rooms of another.
struct Lobby {
    std::string name;
};

enum class MatchmakingMode : std::uint8_t { FillRoom = 0, SerialMatching = 1, RandomMatching = 2 };

/// The server that a client of this process last tried to connect to.
struct LastServer {
    static std::string Address;
    static ServerKind Kind;
};

/// One player's connection to the room service.
///
/// A thread of its own keeps the connection alive while the game loads or blocks. The callback handler is
/// only called on the main thread, inside `Update`.
///
/// All players of a room see the same events in the same order: property changes, instantiations,
/// destructions, calls, joins and departures. For what the local player does:
/// - Properties change at once in the player's own copy, and later for the others. The player's own callback
///   is raised when the event comes back.
/// - Objects that the player instantiates or destroys exist, or are gone, when the call returns.
/// - Calls run when they come back from the server, as on all other clients.
///
/// A player who loses the connection keeps their place in the room for a while: after `ReconnectAndRejoin`,
/// the missed events arrive, marked as replayed, and what the player did in the meantime is sent, except for
/// calls on other players' objects.
class Client {
  public:
    /// The kinds and their parameters are listed at `RoomCallbackKind`.
    using CallbackHandler = std::function<void(RoomCallbackKind, const List& parameters)>;

    Client();
    /// For tests: uses a different kind of connection.
    explicit Client(std::unique_ptr<Link> link);
    ~Client();

    // --- Set-up ---

    void SetCallbackHandler(CallbackHandler handler) { _handler = std::move(handler); }
    /// Not owned; null for none. Without a pool, the room's objects are not created on this client.
    void SetObjectPool(ObjectPool* pool) { _views.SetPool(pool); }
    /// Sets the keys of player properties that each client computes for itself. Values that others send for
    /// them are ignored, but removals are applied.
    void SetUnsentKeys(const std::vector<Key>& keys) { _unsentKeys = keys; }
    /// Does the same for further keys while the player is in this room. Removes the current values of all
    /// players, including the local one.
    void SetUnsentKeysOfRoom(const std::vector<Key>& keys);
    /// Used by `ConnectUsingSettings`.
    struct Settings {
        std::string address = "127.0.0.1";
        std::uint16_t port = 5055;
        std::string applicationId = {};
    };
    Settings settings;

    /// Raises callbacks, runs calls and writes the streams that are due. Call it once per frame.
    void Update() {
        Receive();
        Send();
    }
    // The two parts of Update. If a game moves its objects between them, their streams are not a frame late.
    void Receive();
    void Send();

    /// Records an error that another player may have caused. Players can cause any number of errors, so only
    /// the first ones are kept, then one per second.
    void RecordError(const std::string& text);
    /// Does work that may fail because of another player. If it throws, the error is recorded in the same
    /// way, and false is returned.
    template <class Work>
    bool Guard(std::string_view what, Work&& work) {
        try {
            work();
            return true;
        } catch (...) {
            RecordError(std::string(what) + ": " + Engine::Describe(std::current_exception()));
            return false;
        }
    }

    // --- Requests ---
    // They return false, and send nothing, if they are not allowed in the current state. Otherwise they end
    // with one of the callbacks named here, or with ConnectionFailed if the connection is lost.

    /// Ends with MasterServerConnected or ConnectFailed.
    bool Connect(const std::string& address, std::uint16_t port, const std::string& applicationId,
                 const std::string& gameVersion);
    bool ConnectUsingSettings(const std::string& gameVersion);
    /// Ends with Disconnected, after delivering sent messages as far as possible. Keeps the place in the
    /// room.
    void Disconnect();
    /// Ends with LobbyJoined.
    bool JoinLobby();
    /// Ends with RoomCreated and RoomJoined, or with CreateRoomFailed.
    bool CreateRoom(const std::string& name, const RoomOptions& options, const Lobby& lobby,
                    const Texts& expectedUsers = {});
    /// Ends with RoomJoined or JoinRoomFailed.
    bool JoinRoom(const std::string& name, const Texts& expectedUsers = {});
    bool JoinOrCreateRoom(const std::string& name, const RoomOptions& options, const Lobby& lobby);
    /// Ends with RoomJoined or RandomJoinFailed. `filter` is a `LobbyFilter` as text, or empty. `mode` has
    /// no effect: all searches use the same order.
    bool JoinRandomRoom(const TableRef& expectedProperties, std::uint8_t maxPlayers, MatchmakingMode mode,
                        const Lobby& lobby, const std::string& filter, const Texts& expectedUsers = {});
    /// Enters a room that a random join would find, or creates one. Players who call this with the same
    /// filter at the same moment do not each create a room. Ends with RoomJoined, preceded by RoomCreated in
    /// a new room, or with CreateRoomFailed.
    bool FindOrCreateRoom(const std::string& filter, const std::string& name, const RoomOptions& options,
                          const Lobby& lobby, const Texts& expectedUsers = {});
    /// Ends with RoomLeft, then MasterServerConnected.
    bool LeaveRoom();
    /// Ends with RoomJoined, JoinRoomFailed or ConnectFailed. Only allowed while disconnected and if the
    /// player may still have a place in the last room.
    bool ReconnectAndRejoin();

    // --- State ---

    Realtime::ConnectionState ConnectionState() const { return _connectionState; }
    Realtime::PeerState PeerState() const;
    bool IsConnected() const { return _connectionState == ConnectionState::Connected; }
    bool InRoom() const { return _inRoom; }
    /// Whether the client is in a room and has recently heard from the server, which sends a status every
    /// second. If this is false in a room, the client has probably lost its connection.
    bool IsServerResponding() const;
    /// Whether the last connection to a room ended with DisconnectByServerLogic: the player was kicked, or
    /// the server shut down.
    bool WasKicked() const { return _wasKicked; }
    /// False outside of rooms.
    bool IsMaster() const;
    /// The round-trip time in ms.
    int RoundTripTime() const { return _clock.RoundTrip(); }
    int ClientsOnline() const { return _clientsOnline; }
    /// The number of active players in the room. Up to date even while messages are held back.
    int PlayerCount() const { return _inRoom ? _playerCount : 0; }
    /// The server's clock, in ms and in seconds.
    std::uint64_t ServerTimestamp() const;
    double ServerTime() const { return ServerTimestamp() / 1000.0; }

    /// The same object for the client's whole lifetime.
    const PlayerRef& LocalPlayer() const { return _localPlayer; }
    /// Null outside of rooms.
    const Room* CurrentRoom() const { return _inRoom ? &_room : nullptr; }
    /// Returns null if nobody in the room has that number.
    PlayerRef FindPlayer(std::int32_t actorNumber) const;
    PlayerRef Master() const { return _inRoom ? FindPlayer(_master) : nullptr; }

    /// While this is false, room events and streams are held back. Requests, the clock and the counts
    /// continue.
    bool IsMessageQueueRunning() const { return _isQueueRunning; }
    /// A player who switches it on in a room counts as ready to lead the match.
    void SetMessageQueueRunning(bool isRunning);
    /// Whether received room events are still waiting to be dispatched. While this is true, a missing room
    /// object may still be created.
    bool HasWaitingEvents() const { return !_events.empty(); }

    /// Stream items are sent at the lower of these two rates, per second.
    int SendRate() const { return _sendRate; }
    void SetSendRate(int rate) { _sendRate = rate; }
    int SerializationRate() const { return _serializationRate; }
    void SetSerializationRate(int rate) { _serializationRate = rate; }

    // --- The local player ---

    /// Sets the user id for the next connections. If it is empty, the server generates one.
    void SetUserId(const std::string& userId) { _userId = userId; }
    /// Names are cut to 32 characters.
    void SetNickName(const std::string& name);
    /// Stops and starts receiving interest groups; an empty list changes none. Group 0 is always received.
    bool ChangeGroups(const Engine::Bytes& stop, const Engine::Bytes& start);

    // --- Inside a room. Operations that are not allowed are logged and change nothing. ---

    /// Merges the changes into this client's copy and sends them; null removes a key. Master only.
    bool SetRoomProperties(const Table& changes);
    /// Does the same for a player. For other players, only the master may do this, and the server only
    /// accepts `Player::MvpCountKey`.
    bool SetPlayerProperties(const PlayerRef& player, const Table& changes);
    /// From the master, this applies to everybody. From other players, it only affects their own searches.
    bool SetRoomVisible(bool isVisible);
    /// Master only.
    bool ClearExpectedUsers();
    /// For a player who would rather be in another room: a `LobbyFilter` as text, valid until the player
    /// leaves this room.
    void SetWantedRooms(const std::string& filter) { _wantedRooms = filter; }
    /// Whether the player should leave for one of the wanted rooms, because others are already there. Up to
    /// date within a few seconds.
    bool HasBetterRoom() const { return _inRoom && _hasBetterRoom; }
    /// Kicks a player, possibly the local one, without keeping their place. Master only.
    bool CloseConnection(const PlayerRef& player);

    // --- Objects ---

    /// Creates an object on all clients. It exists here when the call returns. Returns null if it could not
    /// be created, for example because the pool does not know the name.
    View* Instantiate(const std::string& name, const Engine::Vector3& position,
                      const Engine::Quaternion& rotation, std::uint8_t group = 0, const List& data = {});
    /// Creates an object that belongs to the room and outlives its creator. Master only.
    View* InstantiateRoomObject(const std::string& name, const Engine::Vector3& position,
                                const Engine::Quaternion& rotation, std::uint8_t group = 0,
                                const List& data = {});
    /// Destroys an object on all clients, if this client controls it. It is gone here when the call returns.
    bool Destroy(View& view);
    /// Returns null if there is no such object here.
    View* FindView(std::int32_t viewId) const { return _views.Find(viewId); }

    /// Runs a method of this object on all clients. On this one, it runs when the call comes back from the
    /// server. A buffered call also reaches players who join later, until the object is destroyed or its
    /// buffered calls are removed.
    bool Call(const View& view, const std::string& method, const List& arguments, bool isBuffered = false);
    /// Removes the buffered calls of a room object, or of a disconnected player's object. Master only.
    bool RemoveBufferedCalls(const View& view);
    /// Removes a single buffered call that all clients have refused. Players who join later could not judge
    /// it, so they must not get it. All clients call this, but only the master client asks the server to
    /// remove the call. If the master leaves, the next one does it.
    void RemoveBufferedCall(const MessageInfo& call);

  private:
    friend class View;
    friend class Views;

    enum class Request { None, Connect, Lobby, Create, Join, RandomJoin, Leave, Rejoin };
    struct WaitingEvent {
        Engine::Bytes event;
        bool isReplayed = false;
        /// It came with the answer to the join: it is older than the join, and the server will not send it
        /// again.
        bool isCached = false;
    };

    // Connection and requests
    void Open(Request request);
    template <class Message>
    bool Ask(Request request, const Message& message);
    void EndRequest() { _request = Request::None; }
    void HandleClosed(DisconnectCause cause);
    void HandleMessage(LinkEvent& event);
    void Handle(const Wire::LoggedIn& answer, std::uint64_t time);
    void Handle(const Wire::RoomEntered& answer);
    void Handle(Wire::RoomReentered answer);
    void Handle(const Wire::RoomLeft& answer);
    void Handle(const Wire::RequestFailed& answer);
    void Handle(const Wire::Status& answer, std::uint64_t time);
    void ForgetRoom();

    // Room events
    void ReceiveEvent(Engine::Bytes event);
    void ForgetWaitingCall(const Engine::Bytes& removal);
    void DispatchEvents();
    void Dispatch(const WaitingEvent& waiting);
    void Apply(const Wire::Properties& event, const MessageInfo& info);
    void Apply(const Wire::NickName& event, const MessageInfo& info);
    void Apply(const Wire::ExpectedUsers& event, const MessageInfo& info);
    void Apply(const Wire::Instantiation& event, const MessageInfo& info);
    void Apply(const Wire::Destruction& event, const MessageInfo& info);
    void Apply(const Wire::Call& event, const MessageInfo& info);
    void Apply(const Wire::CallsRemoval& event, const MessageInfo& info);
    void Apply(const Wire::PlayerEntered& event, const MessageInfo& info);
    void Apply(const Wire::PlayerLeft& event, const MessageInfo& info);
    void Apply(const Wire::PlayerAway& event, const MessageInfo& info);
    void Apply(const Wire::PlayerBack& event, const MessageInfo& info);
    void SetMaster(std::int32_t master);
    void SetActive(std::int32_t actorNumber, bool isActive, std::int32_t master);
    void Raise(RoomCallbackKind kind, const List& parameters = {});

    // Objects
    View* InstantiateAs(std::int32_t owner, const std::string& name, const Engine::Vector3& position,
                        const Engine::Quaternion& rotation, std::uint8_t group, const List& data);
    void RemoveRefusedCalls();
    /// Completes a timestamp, of which messages carry only the lower half. It must be within 24 days of now.
    std::uint64_t WholeTimestamp(std::uint32_t lowerHalf) const;

    /// Whether a room is known: the player is in it, or may return to it.
    bool HasRoom() const { return _localPlayer->_actorNumber > 0; }
    /// Sends a room message, now or after reconnecting.
    template <class Message>
    void Post(const Message& message, std::uint32_t expiresAt = 0);
    bool Refuse(const char* what) const;
    /// Decodes all properties of a player, except those that this client computes for itself.
    TableRef DecodeProperties(const Engine::Bytes& properties) const;
    bool IsUnsent(const Key& key) const {
        const auto isIn = [&](const auto& keys) { return std::ranges::find(keys, key) != keys.end(); };
        return isIn(_unsentKeys) || isIn(_unsentKeysOfRoom);
    }
    Reader::PlayerLookup Players() const;

    std::unique_ptr<Link> _link;
    CallbackHandler _handler;
    std::vector<Key> _unsentKeys, _unsentKeysOfRoom;
    Engine::RateLimit _errors{1, 30};
    /// The numbers of refused calls that the server may still keep, the latest last. Other players can cause
    /// any number of them, so they are sent together: otherwise they would delay this client's own messages.
    std::deque<std::uint32_t> _refused;
    std::uint64_t _nextRemoval = 0;

    Realtime::ConnectionState _connectionState = ConnectionState::Disconnected;
    Request _request = Request::None;
    std::uint64_t _answerDue = 0;
    bool _owesDisconnected = false;  // Disconnect was called without a connection
    Settings _server;                // the server of the current or last connection
    std::string _gameVersion, _userId;
    std::uint64_t _nextKeepAlive = 0;
    ServerClock _clock;
    int _clientsOnline = 0, _playerCount = 0;
    std::uint64_t _heardAt = 0;  // when the server's last status arrived, on the link's clock

    PlayerRef _localPlayer;
    bool _inRoom = false;
    bool _wasKicked = false;
    std::uint32_t _enteredAt = 0;  // on the link's clock
    Room _room;
    std::uint64_t _secret = 0;
    std::int32_t _master = 0;
    std::string _wantedRooms;
    bool _hasBetterRoom = false;
    Outbox _outbox{0};
    /// The number of the player's own writes to each key that the server has not sent back yet, by owner of
    /// the table. Until the last one returns, changes by others to that key are older, and are ignored.
    std::map<std::int32_t, Engine::OrderedMap<Key, int>> _writes;

    bool _isQueueRunning = true;
    std::deque<WaitingEvent> _events;
    std::uint32_t _lastEvent = 0;  // the last one dispatched
    int _sendRate = 15, _serializationRate = 15;
    Views _views{*this};
};

}  // namespace Realtime

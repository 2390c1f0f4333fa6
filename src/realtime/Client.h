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
    /// This client's copy. `Client::SetRoomProperties` tells the others.
    TableRef properties;
    /// User ids for which places are kept.
    Texts expectedUsers;
    /// In the order of joining, inactive ones included.
    std::vector<PlayerRef> players;
};

struct RoomOptions {
    std::uint8_t maxPlayers = 0;  // 0 = no limit
    /// How long the place of a player who lost his connection is kept, in ms.
    std::int32_t playerTimeToLive = 0;
    /// Found by random joins.
    bool isVisible = true;
    bool isOpen = true;
    TableRef properties = {};
    /// Keys of properties that filters can ask for.
    Texts lobbyKeys = {};
};

/// Rooms of one lobby are not found in another.
struct Lobby {
    std::string name;
};

enum class MatchmakingMode : std::uint8_t { FillRoom = 0, SerialMatching = 1, RandomMatching = 2 };

/// Where clients of this process last set out to connect to.
struct LastServer {
    static std::string Address;
    static ServerKind Kind;
};

/// One player's connection to the room service.
///
/// A thread of its own keeps the connection alive while the game loads or blocks. Everything that the game
/// notices happens on the main thread, inside `Update`.
///
/// All players of a room see the same events in the same order: property changes, instantiations,
/// destructions, calls, joins and departures. What a player does himself:
/// - Properties change at once in his own copy and later for the others; his callback comes when the event
///   comes back.
/// - Objects that he instantiates or destroys are there, or gone, when the call returns.
/// - Calls run when they come back, on him like on everybody.
///
/// A lost connection keeps the room: after `ReconnectAndRejoin` the missed events follow, marked as replayed,
/// and what the player did meanwhile is sent.
class Client {
  public:
    /// Kind and parameters as listed at `RoomCallbackKind`.
    using CallbackHandler = std::function<void(RoomCallbackKind, const List& parameters)>;

    Client();
    /// For tests: a connection of another kind.
    explicit Client(std::unique_ptr<Link> link);
    ~Client();

    // --- Set-up ---

    void SetCallbackHandler(CallbackHandler handler) { _handler = std::move(handler); }
    /// Not owned; null for none. Without one, the room's objects do not appear here.
    void SetObjectPool(ObjectPool* pool) { _views.SetPool(pool); }
    /// Keys of player properties that each client counts for itself. What others send under them is dropped;
    /// their removal passes.
    void SetUnsentKeys(const std::vector<Key>& keys) { _unsentKeys = keys; }
    /// The same for further keys, while the player is in this room. What others have sent so far is
    /// forgotten.
    void SetUnsentKeysOfRoom(const std::vector<Key>& keys);
    /// Used by `ConnectUsingSettings`.
    struct Settings {
        std::string address = "127.0.0.1";
        std::uint16_t port = 5055;
        std::string applicationId = {};
    };
    Settings settings;

    /// Once a frame: raises callbacks, runs calls, writes the streams that are due.
    void Update() {
        Receive();
        Send();
    }
    // Its two parts. A game that moves its objects between them does not keep their streams for a frame.
    void Receive();
    void Send();

    /// Records what went wrong with something that another player has sent. He can send as much of it as he
    /// likes, so only the first errors are kept and then one a second.
    void RecordError(const std::string& text);
    /// Runs what follows from that. An error ends only this, and is recorded in the same way; then false.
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

    // --- Requests. False: refused in the present state, nothing is sent. True: one of the callbacks named
    //     here will end it. ---

    /// MasterServerConnected, or ConnectFailed.
    bool Connect(const std::string& address, std::uint16_t port, const std::string& applicationId,
                 const std::string& gameVersion);
    bool ConnectUsingSettings(const std::string& gameVersion);
    /// Disconnected. Sent messages arrive first, as far as possible. Keeps the place in the room.
    void Disconnect();
    /// LobbyJoined.
    bool JoinLobby();
    /// RoomCreated and RoomJoined, or CreateRoomFailed.
    bool CreateRoom(const std::string& name, const RoomOptions& options, const Lobby& lobby,
                    const Texts& expectedUsers = {});
    /// RoomJoined, or JoinRoomFailed.
    bool JoinRoom(const std::string& name, const Texts& expectedUsers = {});
    bool JoinOrCreateRoom(const std::string& name, const RoomOptions& options, const Lobby& lobby);
    /// RoomJoined, or RandomJoinFailed. `filter` is one of `LobbyFilter`, or empty. The mode changes nothing:
    /// all search in one order.
    bool JoinRandomRoom(const TableRef& expectedProperties, std::uint8_t maxPlayers, MatchmakingMode mode,
                        const Lobby& lobby, const std::string& filter, const Texts& expectedUsers = {});
    /// Enters a room that a random join would find, else a new one. Players who ask at the same moment end in
    /// one room: the first one creates it. RoomJoined, with RoomCreated before it in a new room, or
    /// CreateRoomFailed.
    bool FindOrCreateRoom(const std::string& filter, const std::string& name, const RoomOptions& options,
                          const Lobby& lobby, const Texts& expectedUsers = {});
    /// RoomLeft, then MasterServerConnected.
    bool LeaveRoom();
    /// RoomJoined, or JoinRoomFailed, or ConnectFailed. Refused unless disconnected and the last room is
    /// known.
    bool ReconnectAndRejoin();

    // --- State ---

    Realtime::ConnectionState ConnectionState() const { return _connectionState; }
    Realtime::PeerState PeerState() const;
    bool IsConnected() const { return _connectionState == ConnectionState::Connected; }
    bool InRoom() const { return _inRoom; }
    /// The server has answered lately, as it does each second. Who does not hear it is cut off himself.
    bool HearsServer() const;
    /// False outside of rooms.
    bool IsMaster() const;
    /// Milliseconds there and back.
    int RoundTripTime() const { return _clock.RoundTrip(); }
    int ClientsOnline() const { return _clientsOnline; }
    /// Active players in the room; up to date also while messages are held.
    int PlayerCount() const { return _inRoom ? _playerCount : 0; }
    /// The server's clock in ms and in seconds.
    std::uint64_t ServerTimestamp() const;
    double ServerTime() const { return ServerTimestamp() / 1000.0; }

    /// The same object for the client's whole life.
    const PlayerRef& LocalPlayer() const { return _localPlayer; }
    /// Null outside of rooms.
    const Room* CurrentRoom() const { return _inRoom ? &_room : nullptr; }
    /// None when nobody in the room has that number.
    PlayerRef FindPlayer(std::int32_t actorNumber) const;
    PlayerRef Master() const { return _inRoom ? FindPlayer(_master) : nullptr; }

    /// While off, room events and streams wait; requests, clock and counts go on.
    bool IsMessageQueueRunning() const { return _isQueueRunning; }
    /// Who switches it on in a room counts as ready to lead the match.
    void SetMessageQueueRunning(bool isRunning);
    /// Received but not yet dispatched room events. Who finds no room object while this is true cannot know
    /// that there is none.
    bool HasWaitingEvents() const { return !_events.empty(); }

    /// Stream items go out at the lower of both, per second.
    int SendRate() const { return _sendRate; }
    void SetSendRate(int rate) { _sendRate = rate; }
    int SerializationRate() const { return _serializationRate; }
    void SetSerializationRate(int rate) { _serializationRate = rate; }

    // --- The local player ---

    /// Who the player says he is; used from the next connection on. Empty: the server makes up an id.
    void SetUserId(const std::string& userId) { _userId = userId; }
    /// Cut to 32 characters.
    void SetNickName(const std::string& name);
    /// Interest groups to stop and to start receiving; an empty list means none. Group 0 always comes.
    bool ChangeGroups(const Engine::Bytes& stop, const Engine::Bytes& start);

    // --- In a room. Operations that are not allowed are logged and change nothing. ---

    /// Merges the changes into this client's copy and sends them; null removes a key. Master only.
    bool SetRoomProperties(const Table& changes);
    /// The same for a player: his own client may. The master only counts there how often he was the best one.
    bool SetPlayerProperties(const PlayerRef& player, const Table& changes);
    /// From the master: for everybody. From others: only they do not find the room any more.
    bool SetRoomVisible(bool isVisible);
    /// Master only.
    bool ClearExpectedUsers();
    /// For who would rather be in another room: a text of `LobbyFilter`, until the player leaves this one.
    void SetWantedRooms(const std::string& filter) { _wantedRooms = filter; }
    /// A random join would find such a room, with somebody to meet. Up to date within some seconds.
    bool HasBetterRoom() const { return _inRoom && _hasBetterRoom; }
    /// Throws a player out for good; the local one, too. Master only.
    bool CloseConnection(const PlayerRef& player);

    // --- Objects ---

    /// Makes an object on all clients. It exists when the call returns; null when the pool knows no such
    /// name.
    View* Instantiate(const std::string& name, const Engine::Vector3& position,
                      const Engine::Quaternion& rotation, std::uint8_t group = 0, const List& data = {});
    /// One that belongs to the room and outlives its maker. Master only.
    View* InstantiateRoomObject(const std::string& name, const Engine::Vector3& position,
                                const Engine::Quaternion& rotation, std::uint8_t group = 0,
                                const List& data = {});
    /// Removes an object of this client from all clients; gone when the call returns.
    bool Destroy(View& view);
    /// None when there is no such object here.
    View* FindView(std::int32_t viewId) const { return _views.Find(viewId); }

    /// Runs a method on this object on all clients, this one included, when the server has put it in order.
    /// A buffered call also reaches those who join later, until the object is destroyed or its cached calls
    /// are removed.
    bool Call(const View& view, const std::string& method, const List& arguments, bool isBuffered = false);
    /// Of an object of the room. Master only.
    bool RemoveBufferedCalls(const View& view);
    /// Only this one, which all have refused: who joins later could not judge it. All say it, and the master
    /// client has the server forget it; if he goes, the next one does.
    void RemoveBufferedCall(const MessageInfo& call);

  private:
    friend class View;
    friend class Views;

    enum class Request { None, Connect, Lobby, Create, Join, RandomJoin, Leave, Rejoin };
    struct WaitingEvent {
        Engine::Bytes event;
        bool isReplayed = false;
        /// Came with the join answer: from before the own join, and the server will not send it again.
        bool isCached = false;
    };

    // Connection and requests.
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

    // Room events.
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

    // Objects.
    View* InstantiateAs(std::int32_t owner, const std::string& name, const Engine::Vector3& position,
                        const Engine::Quaternion& rotation, std::uint8_t group, const List& data);
    void RemoveRefusedCalls();
    /// Of a moment within some days of now, of which messages tell only so much.
    std::uint64_t WholeTimestamp(std::uint32_t lowerHalf) const;

    /// A room is known: the player is in it, or may return to it.
    bool HasRoom() const { return _localPlayer->_actorNumber > 0; }
    /// Sends a room message, now or after the return.
    template <class Message>
    void Post(const Message& message, std::uint32_t expiresAt = 0);
    bool Refuse(const char* what) const;
    /// The properties that a player came with.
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
    /// The numbers of refused calls that the server may still keep, the latest last. Others cause them, so
    /// they go together in few messages: the own ones must not wait for that.
    std::deque<std::uint32_t> _refused;
    std::uint64_t _nextRemoval = 0;

    Realtime::ConnectionState _connectionState = ConnectionState::Disconnected;
    Request _request = Request::None;
    std::uint64_t _answerDue = 0;
    bool _owesDisconnected = false;  // a disconnect without a connection
    Settings _server;                // of the present or last connection
    std::string _gameVersion, _userId;
    std::uint64_t _nextKeepAlive = 0;
    ServerClock _clock;
    int _clientsOnline = 0, _playerCount = 0;
    std::uint64_t _heardAt = 0;  // the server's last status, on the link's clock

    PlayerRef _localPlayer;
    bool _inRoom = false;
    std::uint32_t _enteredAt = 0;  // on the link's clock
    Room _room;
    std::uint64_t _secret = 0;
    std::int32_t _master = 0;
    std::string _wantedRooms;
    bool _hasBetterRoom = false;
    Outbox _outbox{0};
    /// How many of the player's own writes to each key are on their way, by owner of the table. Until the
    /// last one is back, what others write there is older than his.
    std::map<std::int32_t, Engine::OrderedMap<Key, int>> _writes;

    bool _isQueueRunning = true;
    std::deque<WaitingEvent> _events;
    std::uint32_t _lastEvent = 0;  // the last one dispatched
    int _sendRate = 15, _serializationRate = 15;
    Views _views{*this};
};

}  // namespace Realtime

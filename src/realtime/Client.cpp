#include "realtime/Client.h"

#include <algorithm>

#include "engine/runtime/Journal.h"
#include "realtime/Names.h"
#include "realtime/Times.h"

namespace Realtime {

using namespace Wire;

namespace {

/// If more messages than this are waiting for a reconnect, the room is given up.
constexpr size_t MaxWaitingMessages = 2000;

/// Throws an error if the server might kick the player for the message's size.
Engine::Bytes CheckSize(Engine::Bytes bytes, size_t maxSize, const char* what) {
    if (bytes.size() > maxSize) throw Engine::ArgumentError(std::string(what) + " are too long to be sent");
    return bytes;
}
constexpr auto MaxChanges = size_t(MaxMessageSize * ClientShare) - 64;

/// Returns the view that an event instantiates, or 0 for other events.
std::int32_t InstantiatedView(Engine::ByteView event) {
    Reader reader(event);
    MessageId id;
    reader(id);
    if (id != MessageId::Instantiation) return 0;
    EventHeader header;
    std::int32_t view;
    reader(header, view);
    return view;
}

}  // namespace

std::string LastServer::Address;
ServerKind LastServer::Kind = ServerKind::MasterServer;

Client::Client() : Client(MakeNetworkLink()) {}

Client::Client(std::unique_ptr<Link> link)
    : _link(std::move(link)), _localPlayer(std::make_shared<Player>(-1, true)) {}

Client::~Client() = default;

void Client::Receive() {
    LinkEvent event;
    while (_link->Poll(event)) {
        if (event.kind == LinkEvent::Kind::Closed) {
            HandleClosed(event.cause);
        } else {
            Engine::Guard("a message of the room service", [&] { HandleMessage(event); });
        }
        DispatchEvents();
    }
    DispatchEvents();
    _views.ReadStreams();

    const std::uint64_t now = _link->Now();
    if (_request != Request::None && now >= _answerDue) {
        _link->Abort();
        HandleClosed(DisconnectCause::DisconnectByClientTimeout);
    }
    if (std::exchange(_owesDisconnected, false)) Raise(RoomCallbackKind::Disconnected);
    if (_connectionState != ConnectionState::Connected) return;
    _clock.Adjust(now, HasRoom());
    if (now >= _nextKeepAlive) {
        _nextKeepAlive = now + KeepAliveInterval;
        _link->Send(Encode(KeepAlive{std::uint32_t(now), _inRoom ? _wantedRooms : ""}), Channel::Unreliable);
    }
}

void Client::Send() {
    if (_connectionState != ConnectionState::Connected || !_inRoom) return;
    RemoveRefusedCalls();
    _views.WriteStreams(std::min(_sendRate, _serializationRate), *_link);
    _outbox.Flush(*_link);
}

void Client::Raise(RoomCallbackKind kind, const List& parameters) {
    if (!_handler) return;
    const CallbackHandler handler = _handler;  // the handler may replace itself
    Engine::Guard("a callback of the room service", [&] { handler(kind, parameters); });
}

void Client::RecordError(const std::string& text) {
    if (_errors.Take(_link->Now())) Engine::Journal::Error(text);
}

bool Client::Refuse(const char* what) const {
    Engine::Journal::Info(std::string("Room client: refused to ") + what);
    return false;
}

// --- Requests ---

bool Client::Connect(const std::string& address, std::uint16_t port, const std::string& applicationId,
                     const std::string& gameVersion) {
    LastServer::Address = address;
    LastServer::Kind = ServerKind::MasterServer;
    if (_connectionState != ConnectionState::Disconnected) return false;
    _server = {address, port, applicationId};
    _gameVersion = gameVersion;
    Open(Request::Connect);
    return true;
}

bool Client::ConnectUsingSettings(const std::string& gameVersion) {
    return Connect(settings.address, settings.port, settings.applicationId, gameVersion);
}

bool Client::ReconnectAndRejoin() {
    if (_connectionState != ConnectionState::Disconnected || !HasRoom()) return false;
    LastServer::Address = _server.address;
    LastServer::Kind = ServerKind::GameServer;
    Open(Request::Rejoin);
    return true;
}

void Client::Open(Request request) {
    _request = request;
    _answerDue = _link->Now() + AnswerTimeout;
    _connectionState = ConnectionState::Connecting;
    _owesDisconnected = false;
    _link->Open(_server.address, _server.port);
}

void Client::Disconnect() {
    if (_connectionState == ConnectionState::Disconnected) {
        _owesDisconnected = true;
    } else if (_connectionState != ConnectionState::Disconnecting) {
        if (_inRoom) _outbox.Flush(*_link);
        _connectionState = ConnectionState::Disconnecting;
        _link->Close();
    }
}

template <class Message>
bool Client::Ask(Request request, const Message& message) {
    const bool isPossible = request == Request::Leave ? _inRoom : !_inRoom;
    if (_connectionState != ConnectionState::Connected || _request != Request::None || !isPossible)
        return false;
    if (request != Request::Lobby && request != Request::Leave) {
        LastServer::Address = _server.address;
        LastServer::Kind = ServerKind::GameServer;
    }
    _request = request;
    _answerDue = _link->Now() + AnswerTimeout;
    _link->Send(Encode(message), Channel::Ordered);
    return true;
}

bool Client::JoinLobby() {
    return Ask(Request::Lobby, EnterLobby());
}

bool Client::LeaveRoom() {
    return Ask(Request::Leave, Wire::LeaveRoom());
}

namespace {

EnterRoom EnterRequest(EnterRoom::Way way, const std::string& name, const std::string& nickName,
                       const Texts& expectedUsers, const RoomOptions& options = {}, const Lobby& lobby = {}) {
    EnterRoom request;
    request.way = way;
    request.name = name;
    request.nickName = nickName;
    request.expectedUsers = expectedUsers;
    request.lobby = lobby.name;
    request.maxPlayers = options.maxPlayers;
    request.playerTimeToLive = options.playerTimeToLive;
    request.visible = options.isVisible;
    request.open = options.isOpen;
    request.properties = CheckSize(Encode(options.properties ? *options.properties : Table()), FirstBytes / 2,
                                   "the properties of a new room");
    request.lobbyKeys = options.lobbyKeys;
    return request;
}

}  // namespace

bool Client::CreateRoom(const std::string& name, const RoomOptions& options, const Lobby& lobby,
                        const Texts& expectedUsers) {
    return Ask(Request::Create, EnterRequest(EnterRoom::Way::Create, name, _localPlayer->_name, expectedUsers,
                                             options, lobby));
}

bool Client::JoinRoom(const std::string& name, const Texts& expectedUsers) {
    return Ask(Request::Join, EnterRequest(EnterRoom::Way::Join, name, _localPlayer->_name, expectedUsers));
}

bool Client::JoinOrCreateRoom(const std::string& name, const RoomOptions& options, const Lobby& lobby) {
    return Ask(Request::Join,
               EnterRequest(EnterRoom::Way::JoinOrCreate, name, _localPlayer->_name, {}, options, lobby));
}

bool Client::JoinRandomRoom(const TableRef& expectedProperties, std::uint8_t maxPlayers, MatchmakingMode,
                            const Lobby& lobby, const std::string& filter, const Texts& expectedUsers) {
    EnterRandomRoom request;
    request.nickName = _localPlayer->_name;
    request.expectedProperties = Encode(expectedProperties ? *expectedProperties : Table());
    request.maxPlayers = maxPlayers;
    request.lobby = lobby.name;
    request.filter = filter;
    request.expectedUsers = expectedUsers;
    return Ask(Request::RandomJoin, request);
}

bool Client::FindOrCreateRoom(const std::string& filter, const std::string& name, const RoomOptions& options,
                              const Lobby& lobby, const Texts& expectedUsers) {
    EnterRandomRoom request;
    request.nickName = _localPlayer->_name;
    request.expectedProperties = Encode(Table());
    request.maxPlayers = options.maxPlayers;
    request.lobby = lobby.name;
    request.filter = filter;
    request.expectedUsers = expectedUsers;
    Writer creation;
    creation(
        EnterRequest(EnterRoom::Way::JoinOrCreate, name, _localPlayer->_name, expectedUsers, options, lobby));
    request.fallback = creation.Take();
    return Ask(Request::Create, request);
}

// --- Connection ---

PeerState Client::PeerState() const {
    switch (_connectionState) {
        case ConnectionState::Disconnected:
            return PeerState::Disconnected;
        case ConnectionState::Connecting:
            return PeerState::Connecting;
        case ConnectionState::Connected:
            return PeerState::Connected;
        case ConnectionState::Disconnecting:
            return PeerState::Disconnecting;
        case ConnectionState::Initialising:
            return PeerState::InitialisingApplication;
    }
    return PeerState::Disconnected;
}

bool Client::IsServerResponding() const {
    return _inRoom && _link->Now() - _heardAt < 2 * KeepAliveInterval;
}

std::uint64_t Client::ServerTimestamp() const {
    return _clock.Time(_link->Now());
}

std::uint64_t Client::WholeTimestamp(std::uint32_t lowerHalf) const {
    const std::uint64_t now = ServerTimestamp();
    return now + std::uint64_t(std::int32_t(lowerHalf - std::uint32_t(now)));
}

void Client::HandleClosed(DisconnectCause cause) {
    const bool wasWanted = _connectionState == ConnectionState::Disconnecting;
    const Request request = std::exchange(_request, Request::None);
    _connectionState = ConnectionState::Disconnected;
    if (_inRoom) _wasKicked = cause == DisconnectCause::DisconnectByServerLogic;
    if (HasRoom()) {
        _inRoom = false;
        _localPlayer->_isInactive = true;
        _outbox.LoseConnection();
        // Drop the events that the server sends again after reconnecting.
        std::erase_if(_events, [](const WaitingEvent& waiting) { return !waiting.isCached; });
        _views.DropItems();
    }
    if (request == Request::Connect || request == Request::Rejoin) {
        Raise(RoomCallbackKind::ConnectFailed, {cause});
        if (!wasWanted) return;
    } else if (!wasWanted || request != Request::None) {
        Raise(RoomCallbackKind::ConnectionFailed, {cause});
    }
    Raise(RoomCallbackKind::Disconnected);
}

void Client::HandleMessage(LinkEvent& event) {
    if (event.kind == LinkEvent::Kind::Opened) {
        if (_connectionState != ConnectionState::Connecting) return;
        _connectionState = ConnectionState::Initialising;
        Login login;
        login.applicationId = _server.applicationId;
        login.gameVersion = _gameVersion;
        login.userId = _request == Request::Rejoin ? _localPlayer->_userId : _userId;
        login.clientTime = std::uint32_t(_link->Now());
        _link->Send(Encode(login), Channel::Ordered);
        return;
    }
    if (_connectionState == ConnectionState::Disconnecting) return;
    Reader reader(event.message);
    MessageId id;
    reader(id);
    switch (id) {
        case MessageId::LoggedIn:
            return Handle(ReadMessage<LoggedIn>(reader), event.time);
        case MessageId::Status:
            return Handle(ReadMessage<Status>(reader), event.time);
        case MessageId::Stream:
            if (_inRoom) _views.AddItem(std::move(event.message));
            return;
        case MessageId::RoomEntered:
            return Handle(ReadMessage<RoomEntered>(reader));
        case MessageId::RoomReentered:
            return Handle(ReadMessage<RoomReentered>(reader));
        case MessageId::RoomLeft:
            return Handle(ReadMessage<RoomLeft>(reader));
        case MessageId::RequestFailed:
            return Handle(ReadMessage<RequestFailed>(reader));
        case MessageId::LobbyEntered:
            EndRequest();
            return Raise(RoomCallbackKind::LobbyJoined);
        default:
            return ReceiveEvent(std::move(event.message));
    }
}

void Client::Handle(const LoggedIn& answer, std::uint64_t time) {
    _connectionState = ConnectionState::Connected;
    // During a reconnect, the match keeps reading the time. Any other connection may be to another server.
    if (_request != Request::Rejoin) _clock.Reset();
    _clock.AddAnswer(answer.clientTime, answer.serverTime, time);
    _clientsOnline = answer.clientsOnline;
    _localPlayer->_userId = answer.userId;
    _nextKeepAlive = 0;
    if (_request == Request::Rejoin) {
        _answerDue = _link->Now() + AnswerTimeout;
        _link->Send(Encode(ReenterRoom{_room.name, _localPlayer->_actorNumber, _secret, _lastEvent}),
                    Channel::Ordered);
        return;
    }
    EndRequest();
    Raise(RoomCallbackKind::MasterServerConnected);
}

void Client::Handle(const Status& answer, std::uint64_t time) {
    _clock.AddAnswer(answer.clientTime, answer.serverTime, time);
    _heardAt = time;
    _clientsOnline = answer.clientsOnline;
    // Unreliable messages can be overtaken, so this one may still be about the last room.
    if (!_inRoom || std::int32_t(answer.clientTime - _enteredAt) < 0) return;
    _playerCount = answer.playerCount;
    _hasBetterRoom = answer.hasBetterRoom;
    _outbox.Confirm(answer.lastMessage);
}

void Client::Handle(const RequestFailed& answer) {
    const Request request = std::exchange(_request, Request::None);
    // If the place is gone, there is nothing to return to.
    if (request == Request::Rejoin &&
        answer.code != std::int16_t(RoomErrorCode::OperationNotAllowedInCurrentState)) {
        _localPlayer->_actorNumber = -1;
    }
    const RoomCallbackKind kind = request == Request::Create       ? RoomCallbackKind::CreateRoomFailed
                                  : request == Request::RandomJoin ? RoomCallbackKind::RandomJoinFailed
                                                                   : RoomCallbackKind::JoinRoomFailed;
    Raise(kind, {answer.code, answer.text.empty() ? Value() : Value(answer.text)});
}

void Client::Handle(const RoomEntered& answer) {
    ForgetRoom();
    _room.name = answer.name;
    _room.maxPlayers = answer.maxPlayers;
    _room.expectedUsers = answer.expectedUsers;
    _localPlayer->_actorNumber = answer.actorNumber;
    for (const PlayerRecord& record : answer.players) {
        const bool isLocal = record.actorNumber == answer.actorNumber;
        const PlayerRef player = isLocal ? _localPlayer : std::make_shared<Player>(record.actorNumber, false);
        player->_userId = record.userId;
        if (!isLocal) player->_name = record.nickName;
        player->_isInactive = record.isInactive;
        _room.players.push_back(player);
    }
    // Only now that all players exist: tables may refer to them.
    for (size_t i = 0; i < answer.players.size(); ++i) {
        _room.players[i]->_properties->Merge(*DecodeProperties(answer.players[i].properties));
    }
    _room.properties = DecodeTable(answer.properties, Players());
    _master = answer.master;
    _secret = answer.secret;
    _lastEvent = answer.lastEvent;
    for (const Engine::Bytes& event : answer.cache) _events.push_back({event, true, true});
    const bool isRenamed = answer.players.empty() || answer.players.back().nickName != _localPlayer->_name;
    _playerCount = int(
        std::ranges::count_if(answer.players, [](const PlayerRecord& player) { return !player.isInactive; }));
    _inRoom = true;
    _enteredAt = std::uint32_t(_link->Now());
    EndRequest();
    if (isRenamed) Post(NickName{_localPlayer->_name});  // renamed since the request to join
    if (answer.created) Raise(RoomCallbackKind::RoomCreated);
    Raise(RoomCallbackKind::RoomJoined);
}

void Client::Handle(RoomReentered answer) {
    // If the others have seen the player inactive, the player stays inactive here, too, until the PlayerBack
    // event arrives.
    _localPlayer->_isInactive = answer.wasAway;
    _playerCount = answer.playerCount;
    _hasBetterRoom = false;  // outdated; the next status sets it again
    _outbox.Confirm(answer.lastMessage);
    for (Engine::Bytes& event : answer.events) {
        // The id now belongs to a different object from the one that the waiting messages are about.
        if (const std::int32_t view = InstantiatedView(event)) _outbox.DropView(view);
        if (MessageId(event[0]) == MessageId::CallsRemoval) ForgetWaitingCall(event);
        _events.push_back({std::move(event), true, false});
    }
    _inRoom = true;
    EndRequest();
    Raise(RoomCallbackKind::RoomJoined);
}

void Client::Handle(const RoomLeft&) {
    // Keep objects and tables until another room is entered: the scene may still show them.
    _inRoom = false;
    _localPlayer->_actorNumber = -1;
    EndRequest();
    Raise(RoomCallbackKind::RoomLeft);
    Raise(RoomCallbackKind::MasterServerConnected);
}

void Client::ForgetRoom() {
    _inRoom = false;
    _wasKicked = false;
    _views.ForgetAll();
    _room = Room();
    _master = 0;
    _wantedRooms.clear();
    _hasBetterRoom = false;
    _outbox = Outbox(_link->Now());
    _writes.clear();
    _unsentKeysOfRoom.clear();
    _refused.clear();
    _events.clear();
    _views.DropItems();
    _localPlayer->_actorNumber = -1;
    _localPlayer->_isInactive = false;
    _localPlayer->_properties->Clear();
}

// --- The room ---

bool Client::IsMaster() const {
    return _inRoom && _master == _localPlayer->_actorNumber && !_localPlayer->_isInactive;
}

PlayerRef Client::FindPlayer(std::int32_t actorNumber) const {
    const auto player = std::ranges::find(_room.players, actorNumber, &Player::_actorNumber);
    return player == _room.players.end() ? nullptr : *player;
}

Reader::PlayerLookup Client::Players() const {
    return [this](std::int32_t actorNumber) { return FindPlayer(actorNumber); };
}

template <class Message>
void Client::Post(const Message& message, std::uint32_t expiresAt) {
    if (!HasRoom() || (!_inRoom && expiresAt != 0)) return;
    _outbox.Add(message, expiresAt);
    if (_inRoom && _connectionState == ConnectionState::Connected) {
        _outbox.Flush(*_link);
    } else if (_outbox.Count() > MaxWaitingMessages) {
        _localPlayer->_actorNumber = -1;  // too much to catch up with: the room is given up
    }
}

void Client::SetMessageQueueRunning(bool isRunning) {
    const bool wasRunning = std::exchange(_isQueueRunning, isRunning);
    if (isRunning && !wasRunning && _inRoom) Post(Groups());
}

void Client::SetNickName(const std::string& name) {
    _localPlayer->_name = CutNickName(name);
    Post(NickName{_localPlayer->_name});
}

bool Client::ChangeGroups(const Engine::Bytes& stop, const Engine::Bytes& start) {
    if (!HasRoom()) return Refuse("change groups outside of a room");
    Post(Groups{stop, start});
    return true;
}

bool Client::SetRoomProperties(const Table& changes) {
    if (!IsMaster()) return Refuse("change room properties without being master");
    Properties message{0, CheckSize(Encode(changes), MaxChanges, "the properties")};
    _room.properties->Merge(changes);
    for (const auto& [key, value] : changes) ++_writes[0].GetOrAdd(key);
    Post(message);
    return true;
}

bool Client::SetPlayerProperties(const PlayerRef& player, const Table& changes) {
    if (!player) throw Engine::ArgumentNullError("player");
    const bool isPresent = HasRoom() && FindPlayer(player->_actorNumber) == player;
    if (isPresent && !player->_isLocal && !IsMaster()) {
        return Refuse("change another player's properties without being master");
    }
    Properties message{player->_actorNumber, CheckSize(Encode(changes), MaxChanges, "the properties")};
    player->_properties->Merge(changes);
    if (!isPresent) return true;
    for (const auto& [key, value] : changes) ++_writes[player->_actorNumber].GetOrAdd(key);
    Post(message);
    return true;
}

bool Client::SetRoomVisible(bool isVisible) {
    if (!_inRoom) return Refuse("change a room's visibility from outside");
    Post(Visibility{isVisible});
    return true;
}

bool Client::ClearExpectedUsers() {
    if (!IsMaster()) return Refuse("clear the expected users without being master");
    Post(ExpectedUsers());
    return true;
}

bool Client::CloseConnection(const PlayerRef& player) {
    if (!IsMaster() || !player) return Refuse("close a connection without being master");
    Post(ClosePlayer{player->_actorNumber});
    return true;
}

// --- Room events ---

void Client::ReceiveEvent(Engine::Bytes event) {
    if (!_inRoom) return;
    const auto id = static_cast<MessageId>(event[0]);
    if (id >= MessageId::PlayerEntered && id <= MessageId::MasterChanged) {
        Reader reader(Engine::ByteView(event).subspan(1));
        EventHeader header;
        Attendance attendance;
        reader(header, attendance);
        _playerCount = attendance.activePlayers;
    }
    if (id == MessageId::CallsRemoval) ForgetWaitingCall(event);
    _events.push_back({std::move(event)});
}

/// Drops removed calls from the events that are still waiting.
void Client::ForgetWaitingCall(const Engine::Bytes& removal) {
    const auto numberOf = [](Reader& reader) {
        MessageId id;
        EventHeader header;
        reader(id, header);
        return header.number;
    };
    Reader reader(removal);
    numberOf(reader);
    const std::vector<std::uint32_t> calls = ReadMessage<CallsRemoval>(reader).events;
    std::erase_if(_events, [&](const WaitingEvent& waiting) {
        Reader waitingReader(waiting.event);
        return std::ranges::count(calls, numberOf(waitingReader)) > 0;
    });
}

void Client::DispatchEvents() {
    while (_isQueueRunning && _inRoom && _connectionState == ConnectionState::Connected && !_events.empty()) {
        const WaitingEvent waiting = std::move(_events.front());
        _events.pop_front();
        Guard("a room event", [&] { Dispatch(waiting); });
    }
}

void Client::Dispatch(const WaitingEvent& waiting) {
    Reader reader(waiting.event);
    MessageId id;
    EventHeader header;
    reader(id, header);
    _lastEvent = std::max(_lastEvent, header.number);
    MessageInfo info;
    info.number = header.number;
    info.timestamp = WholeTimestamp(header.time);
    info.sender = FindPlayer(header.sender);
    info.senderActorNumber = header.sender;
    info.senderWasMaster = header.senderWasMaster;
    info.isReplayed = waiting.isReplayed || header.isReplayed;
    info.isFromBeforeJoin = waiting.isCached;

    switch (id) {
        case MessageId::Properties:
            return Apply(ReadMessage<Properties>(reader), info);
        case MessageId::NickName:
            return Apply(ReadMessage<NickName>(reader), info);
        case MessageId::ExpectedUsers:
            return Apply(ReadMessage<ExpectedUsers>(reader), info);
        case MessageId::Instantiation:
            return Apply(ReadMessage<Instantiation>(reader), info);
        case MessageId::Destruction:
            return Apply(ReadMessage<Destruction>(reader), info);
        case MessageId::Call:
            return Apply(ReadMessage<Wire::Call>(reader), info);
        case MessageId::CallsRemoval:
            return Apply(ReadMessage<CallsRemoval>(reader), info);
        case MessageId::PlayerEntered:
            return Apply(ReadMessage<PlayerEntered>(reader), info);
        case MessageId::PlayerLeft:
            return Apply(ReadMessage<PlayerLeft>(reader), info);
        case MessageId::PlayerAway:
            return Apply(ReadMessage<PlayerAway>(reader), info);
        case MessageId::PlayerBack:
            return Apply(ReadMessage<PlayerBack>(reader), info);
        case MessageId::MasterChanged:
            return SetMaster(ReadMessage<MasterChanged>(reader).attendance.master);
        default:
            Reader::Fail("a known kind of event");
    }
}

void Client::Apply(const Properties& event, const MessageInfo& info) {
    const PlayerRef owner = FindPlayer(event.owner);
    if (event.owner != 0 && !owner) return;
    const TableRef changes = DecodeTable(event.changes, Players());
    const TableRef& table = owner ? owner->_properties : _room.properties;

    const bool isEcho = info.senderActorNumber == _localPlayer->_actorNumber;
    const bool isCorrection = info.senderActorNumber == 0;  // the player's own write was refused
    auto& writes = _writes[event.owner];
    for (const auto& [key, value] : Table(*changes)) {
        int* const underway = writes.Find(key);
        const bool isAnswer = underway && (isEcho || isCorrection);
        if (isAnswer && --*underway == 0) writes.Remove(key);
        if (isAnswer && isEcho) continue;  // the local copy has had it since it was written
        const bool isOutdated = writes.Contains(key);
        if (isOutdated || (owner && !value.IsNull() && IsUnsent(key))) {
            changes->Remove(key);
        } else {
            table->Put(key, value);
        }
    }
    if (changes->IsEmpty()) return;
    if (owner) {
        Raise(RoomCallbackKind::PlayerPropertiesChanged, {owner, changes});
    } else {
        Raise(RoomCallbackKind::RoomPropertiesChanged, {changes});
    }
}

void Client::SetUnsentKeysOfRoom(const std::vector<Key>& keys) {
    _unsentKeysOfRoom = keys;
    for (const PlayerRef& player : _room.players) {
        for (const Key& key : keys) player->_properties->Remove(key);
    }
}

TableRef Client::DecodeProperties(const Engine::Bytes& properties) const {
    const TableRef table = DecodeTable(properties, Players());
    for (const auto* const keys : {&_unsentKeys, &_unsentKeysOfRoom}) {
        for (const Key& key : *keys) table->Remove(key);
    }
    return table;
}

void Client::Apply(const NickName& event, const MessageInfo& info) {
    if (!info.sender) return;
    if (!info.sender->_isLocal) info.sender->_name = event.name;
    Raise(RoomCallbackKind::PlayerPropertiesChanged,
          {info.sender, MakeTable({{Player::NameKey, event.name}})});
}

void Client::Apply(const ExpectedUsers& event, const MessageInfo&) {
    _room.expectedUsers = event.users;
}

void Client::Apply(const PlayerEntered& event, const MessageInfo&) {
    const PlayerRecord& record = event.player;
    const PlayerRef player = std::make_shared<Player>(record.actorNumber, false);
    player->_userId = record.userId;
    player->_name = record.nickName;
    player->_properties->Merge(*DecodeProperties(record.properties));
    _room.players.push_back(player);
    SetMaster(event.attendance.master);
    Raise(RoomCallbackKind::PlayerEntered, {player});
}

void Client::Apply(const PlayerLeft& event, const MessageInfo&) {
    const PlayerRef player = FindPlayer(event.actorNumber);
    if (!player) return;
    std::erase(_room.players, player);
    _writes.erase(event.actorNumber);
    SetMaster(event.attendance.master);
    Raise(RoomCallbackKind::PlayerLeft, {player});
    // Remove the player's objects last: callbacks can still see where they were.
    _views.RemoveAllOf(event.actorNumber);
}

void Client::Apply(const PlayerAway& event, const MessageInfo&) {
    SetActive(event.actorNumber, false, event.attendance.master);
}

void Client::Apply(const PlayerBack& event, const MessageInfo&) {
    SetActive(event.actorNumber, true, event.attendance.master);
}

void Client::SetActive(std::int32_t actorNumber, bool isActive, std::int32_t master) {
    const PlayerRef player = FindPlayer(actorNumber);
    if (!player) return;
    player->_isInactive = !isActive;
    SetMaster(master);
    Raise(RoomCallbackKind::PlayerActivityChanged, {player});
}

void Client::SetMaster(std::int32_t master) {
    // The new master decides from now on: this client's pending writes to the room's properties will be
    // refused.
    if (master != _localPlayer->_actorNumber) _writes.erase(0);
    if (std::exchange(_master, master) == master || master == 0) return;
    Raise(RoomCallbackKind::MasterClientSwitched, {FindPlayer(master)});
}

// --- Objects ---

View* Client::Instantiate(const std::string& name, const Engine::Vector3& position,
                          const Engine::Quaternion& rotation, std::uint8_t group, const List& data) {
    return InstantiateAs(_localPlayer->_actorNumber, name, position, rotation, group, data);
}

View* Client::InstantiateRoomObject(const std::string& name, const Engine::Vector3& position,
                                    const Engine::Quaternion& rotation, std::uint8_t group,
                                    const List& data) {
    if (!IsMaster()) {
        Refuse("instantiate a room object without being master");
        return nullptr;
    }
    return InstantiateAs(0, name, position, rotation, group, data);
}

View* Client::InstantiateAs(std::int32_t owner, const std::string& name, const Engine::Vector3& position,
                            const Engine::Quaternion& rotation, std::uint8_t group, const List& data) {
    if (!HasRoom()) {
        Refuse("instantiate an object outside of a room");
        return nullptr;
    }
    if (owner != 0 && _views.CountOf(owner) >= MaxViewsPerPlayer) {
        Refuse("instantiate one object too many");
        return nullptr;
    }
    Instantiation message{_views.NextId(owner),
                          name,
                          position,
                          rotation,
                          group,
                          CheckSize(Encode(data), MaxArgumentsSize, "the data of an object")};
    if (!message.HasFinitePose())
        throw Engine::ArgumentError("an object's position and rotation must be finite numbers");
    MessageInfo info;
    info.timestamp = ServerTimestamp();
    info.sender = _localPlayer;
    info.senderActorNumber = _localPlayer->_actorNumber;
    info.senderWasMaster = IsMaster();
    // Send the message first: what the object sends in its callback must come after it.
    Post(message);
    View* view = _views.Make(message, data, info);
    if (!view) Post(Destruction{message.view});
    return view;
}

void Client::Apply(const Instantiation& event, const MessageInfo& info) {
    _views.Make(event, DecodeList(event.data, Players()), info);
}

void Client::Apply(const Destruction& event, const MessageInfo&) {
    if (View* view = FindView(event.view)) _views.Remove(*view);
}

bool Client::Destroy(View& view) {
    if (view.RoomClient() != this || !view.IsMine())
        return Refuse("destroy an object that it does not control");
    Post(Destruction{view.ViewId()});
    _views.Remove(view);
    return true;
}

bool Client::Call(const View& view, const std::string& method, const List& arguments, bool isBuffered) {
    if (view.RoomClient() != this) return Refuse("call an object that is in no room");
    const Wire::Call message{view.ViewId(), isBuffered, method,
                             CheckSize(Encode(arguments), MaxArgumentsSize, "the arguments of a call")};
    const bool isForeign = view.Owner() && !view.Owner()->IsLocal();
    Post(message, isForeign ? std::uint32_t(ServerTimestamp()) + MaxCallDelay : 0);
    return true;
}

bool Client::RemoveBufferedCalls(const View& view) {
    const bool isOwn = view.OwnerActorNumber() == _localPlayer->_actorNumber;
    if (view.RoomClient() != this || isOwn || !view.IsMine())
        return Refuse("remove the calls of an object that it owns or does not control");
    Post(CallsRemoval{view.ViewId()});
    return true;
}

void Client::RemoveBufferedCall(const MessageInfo& call) {
    constexpr size_t maxRefused = 4000;  // more than anybody can send until a lost master is replaced
    if (call.isFromBeforeJoin) return;
    _refused.push_back(call.number);
    if (_refused.size() > maxRefused) _refused.pop_front();
}

void Client::RemoveRefusedCalls() {
    constexpr int interval = 200;  // ms; a new player needs longer to load the match
    if (_refused.empty() || !IsMaster() || _link->Now() < _nextRemoval) return;
    _nextRemoval = _link->Now() + interval;
    Post(CallsRemoval{0, {_refused.begin(), _refused.end()}});
    _refused.clear();
}

void Client::Apply(const CallsRemoval& event, const MessageInfo&) {
    // Calls that were still waiting have already been dropped, in ForgetWaitingCall.
    std::erase_if(_refused,
                  [&](std::uint32_t number) { return std::ranges::count(event.events, number) > 0; });
}

void Client::Apply(const Wire::Call& event, const MessageInfo& info) {
    _views.Run(event, info);
}

}  // namespace Realtime

#include "realtime/server/Hall.h"

#include <algorithm>
#include <random>

#include "realtime/Names.h"
#include "realtime/sharing/ViolationLog.h"

namespace Realtime {

using namespace Wire;

namespace {

using Code = RoomErrorCode;

constexpr Milliseconds LoginLimit = 5000;
constexpr size_t MaxLoginSize = 4 << 10;
constexpr size_t MaxExpectedUsers = 255;
constexpr size_t MaxSearchSize = 4 << 10;

std::string MakeUserId() {
    std::random_device random;
    std::string id;
    for (int i = 0; i < 32; ++i) {
        if (i == 8 || i == 12 || i == 16 || i == 20) id += '-';
        id += "0123456789abcdef"[random() % 16];
    }
    return id;
}

bool IsValidNickName(const std::string& nickName) {
    return CutNickName(nickName) == nickName;
}

/// Whether the expected users are few enough, and their ids short enough. A search compares them with many
/// rooms, and a request that has to wait is handled again and again.
bool CanBeExpected(const Texts& users) {
    size_t size = 0;
    for (const std::string& user : users) size += user.size();
    return users.size() <= MaxExpectedUsers && size <= MaxLoginSize;
}

/// A search may be compared with all rooms, while all other clients wait.
void CheckSearch(size_t size) {
    if (size > MaxSearchSize) throw ViolationError("a search that is too long");
}

}  // namespace

void Hall::Open(ConnectionId connection, const std::string& network, Milliseconds now, bool packsStreams) {
    Close(connection, now);  // the previous client with this id may still be here
    _now = now;
    if (!EnsureClientSlot(network)) {
        _outlet.Close(connection, DisconnectCause::DisconnectByServerUserLimit);
        return;
    }
    const auto opened = _sessions.insert_or_assign(connection, Session(connection, network, now)).first;
    opened->second.packsStreams = packsStreams;
}

int Hall::PriorityOf(ConnectionId connection) const {
    const auto session = _sessions.find(connection);
    if (session == _sessions.end()) return -1;
    return session->second.room ? std::min(session->second.room->ActiveCount(), 2) : 0;
}

bool Hall::EnsureClientSlot(const std::string& network) {
    if (ClientCount() < _limits.clients) return true;
    std::vector<Session*> sessions;
    for (auto& [connection, session] : _sessions) sessions.push_back(&session);
    std::ranges::sort(sessions, {}, &Session::openedAt);
    Holders<Session> holders;
    for (Session* const session : sessions)
        holders.Add(*session, {session->network, PriorityOf(session->connection)});
    Session* const surplus = holders.TakeSurplus(network);
    if (surplus) Kick(*surplus, DisconnectCause::DisconnectByServerUserLimit);
    return surplus;
}

bool Hall::EnsureRoomSlot(const std::string& network) {
    if (RoomCount() < _limits.rooms) return true;
    Holders<HostedRoom> holders;
    for (const auto& [key, room] : _rooms) holders.Add(*room, {room->Network(), room->ActiveCount()});
    HostedRoom* const surplus = holders.TakeSurplus(network);
    if (surplus) End(*surplus);
    return surplus;
}

void Hall::End(HostedRoom& room) {
    while (!room.IsEmpty()) FreePlace(room, room.GetMembers().front()->actorNumber);
    RemoveEmptyRooms();
}

void Hall::FreePlace(HostedRoom& room, std::int32_t player) {
    const auto connection = room.Find(player)->connection;
    if (connection) {
        Session& session = _sessions.at(*connection);
        session.room = nullptr;
        Kick(session);
    }
    room.Leave(player, _now);
}

void Hall::Close(ConnectionId connection, Milliseconds now) {
    const auto session = _sessions.find(connection);
    if (session == _sessions.end()) return;
    if (HostedRoom* room = session->second.room) room->HandleDisconnect(session->second.actorNumber, now);
    _sessions.erase(session);
    RemoveEmptyRooms();
}

void Hall::Kick(ConnectionId connection, Milliseconds now) {
    _now = now;
    const auto session = _sessions.find(connection);
    if (session != _sessions.end()) Kick(session->second);
}

void Hall::Kick(Session& session, DisconnectCause cause) {
    LeaveRoomOf(session);
    const ConnectionId connection = session.connection;
    _sessions.erase(connection);
    _outlet.Close(connection, cause);
}

void Hall::LeaveRoomOf(Session& session) {
    if (!session.room) return;
    std::exchange(session.room, nullptr)->Leave(session.actorNumber, _now);
    RemoveEmptyRooms();
}

void Hall::RemoveEmptyRooms() {
    for (auto& [key, room] : _rooms) {
        if (room->IsEmpty()) _rooms.Remove(std::string(key));
    }
}

void Hall::Tick(Milliseconds now) {
    _now = now;
    for (auto& [key, room] : _rooms) room->Expire(now);
    RemoveEmptyRooms();
    for (auto next = _sessions.begin(); next != _sessions.end();) {
        Session& session = (next++)->second;
        if (!session.lateAnswer.empty() && now >= session.lateAnswerAt) {
            _outlet.Send({&session.connection, 1}, std::exchange(session.lateAnswer, {}), Channel::Ordered);
        }
        if (!session.isLoggedIn && now - session.openedAt > LoginLimit)
            Kick(session, DisconnectCause::DisconnectByServerTimeout);
    }
    for (const ConnectionId connection : std::exchange(_waiting, {})) {
        const auto found = _sessions.find(connection);
        if (found == _sessions.end() || found->second.lateRequest.empty()) continue;
        const Engine::Bytes request = std::exchange(found->second.lateRequest, {});
        Attempt(found->second, [&] { Handle(found->second, request); });
    }
}

void Hall::Receive(ConnectionId connection, Engine::ByteView message, Channel channel, Milliseconds now) {
    _now = now;
    const auto found = _sessions.find(connection);
    if (found == _sessions.end()) return;
    Session& session = found->second;
    Attempt(session, [&] {
        if (channel == Channel::Ordered) {
            ReceiveOrdered(session, message);
        } else {
            ReceiveUnreliable(session, message);
        }
    });
}

template <class Work>
void Hall::Attempt(Session& session, Work&& work) {
    try {
        work();
    } catch (const Engine::Error& error) {
        LogViolation("Room service: a client was kicked: " + error.Message());
        Kick(session);
    }
}

void Hall::ReceiveUnreliable(Session& session, Engine::ByteView message) {
    Reader reader(message);
    MessageId id;
    reader(id);
    if (id == MessageId::KeepAlive) {
        if (!session.keepAlives.Take(_now)) return;
        const auto request = ReadMessage<KeepAlive>(reader);
        CheckSearch(request.wantedRooms.size());
        Status status{request.clientTime, _now, ClientCount()};
        if (session.room) {
            status.playerCount = session.room->ActiveCount();
            status.lastMessage = session.room->Find(session.actorNumber)->lastMessage;
            session.hasBetterRoom =
                !request.wantedRooms.empty() && HasBetterRoom(session, request.wantedRooms);
            status.hasBetterRoom = session.hasBetterRoom;
        }
        Answer(session, status, Channel::Unreliable);
    } else if (id == MessageId::Stream || id == PackedStream::Id) {
        // Late items for a room that the client has left are not a violation.
        if (session.room &&
            session.room->AllowanceOf(session.actorNumber)
                .TakeStreamItem(_now, message.size(), Allowance::CrowdOf(session.room->ActiveCount()))) {
            session.room->RelayStream(session.actorNumber, id, reader, _now);
        }
    } else {
        throw ViolationError("an unknown kind of message");
    }
}

void Hall::ReceiveOrdered(Session& session, Engine::ByteView message) {
    Allowance& allowance = session.room ? session.room->AllowanceOf(session.actorNumber) : session.allowance;
    const double crowd = session.room ? Allowance::CrowdOf(session.room->ActiveCount()) : 1;
    if (!allowance.TakeMessage(_now, message.size(), crowd)) throw ViolationError("too much at once");
    Handle(session, message);
}

void Hall::Handle(Session& session, Engine::ByteView message) {
    Reader reader(message);
    MessageId id;
    reader(id);
    if (session.isLoggedIn == (id == MessageId::Login)) throw ViolationError("a missing or repeated login");

    switch (id) {
        case MessageId::Login:
            if (message.size() > MaxLoginSize) throw ViolationError("a login that is too long");
            return Handle(session, ReadMessage<Login>(reader));
        case MessageId::EnterLobby:
            return Answer(session, LobbyEntered());
        case MessageId::EnterRoom:
            return Handle(session, ReadMessage<EnterRoom>(reader));
        case MessageId::EnterRandomRoom:
            return Handle(session, ReadMessage<EnterRandomRoom>(reader));
        case MessageId::ReenterRoom:
            return Handle(session, ReadMessage<ReenterRoom>(reader));
        case MessageId::LeaveRoom:
            return Handle(session, ReadMessage<LeaveRoom>(reader));
        default:
            break;
    }
    if (!session.room) return;  // the client has already left the room
    if (id == MessageId::ClosePlayer) {
        MessageHeader header;
        reader(header);
        return Handle(session, ReadMessage<ClosePlayer>(reader));
    }
    session.room->Receive(session.actorNumber, id, reader, _now);
}

void Hall::Handle(Session& session, const Login& request) {
    if (request.version != ProtocolVersion) throw ViolationError("a different version of the protocol");
    session.isLoggedIn = true;
    session.world = request.applicationId + '\n' + request.gameVersion;
    session.userId = request.userId.empty() ? MakeUserId() : request.userId;
    Answer(session, LoggedIn{session.userId, request.clientTime, _now, ClientCount()});
}

HostedRoom* Hall::FindRoom(const Session& session, const std::string& name) {
    const auto* room = _rooms.Find(RoomKey(session, name));
    return room ? room->get() : nullptr;
}

void Hall::Handle(Session& session, const EnterRoom& request) {
    if (session.room || session.IsWaiting()) {
        return Refuse(session, Code::OperationNotAllowedInCurrentState,
                      "The client is already in a room or waiting for one.");
    }
    if (!IsValidNickName(request.nickName)) throw ViolationError("an invalid nick name");
    if (!CanBeExpected(request.expectedUsers)) {
        return Refuse(session, Code::InvalidOperation, "Too many expected users.");
    }
    HostedRoom* room = FindRoom(session, request.name);
    if (request.way == EnterRoom::Way::Create && room) {
        return Refuse(session, Code::GameIdAlreadyExists, "A room with this name exists.");
    }
    if (!room) {
        if (request.way != EnterRoom::Way::Join) return Create(session, request);
        return Refuse(session, Code::GameDoesNotExist, "There is no room with this name.");
    }
    Admissions& admissions = room->GetAdmissions();
    if (const Member* present = admissions.FindUser(session.userId)) {
        const Code code =
            present->connection ? Code::JoinFailedFoundActiveJoiner : Code::JoinFailedFoundInactiveJoiner;
        session.lateAnswer =
            Encode(RequestFailed{std::int16_t(code), "A player with this user id is in the room."});
        session.lateAnswerAt = _now + RefusalPause;
        return;
    }
    if (!admissions.IsOpen()) return Refuse(session, Code::GameClosed, "The room is closed.");
    if (!admissions.HasPlacesFor(session.userId, request.expectedUsers, _now)) {
        return Refuse(session, Code::GameFull, "The room is full.");
    }
    if (admissions.TryAdmit(session.network, _now)) {
        return Enter(session, *room, request.nickName, request.expectedUsers, false);
    }
    session.lateRequest = Encode(request);
    _waiting.push_back(session.connection);
}

void Hall::Create(Session& session, const EnterRoom& request) {
    if (!IsRoomName(request.name)) return Refuse(session, Code::InvalidOperation, "Invalid room name.");
    CheckTable(request.properties);
    if (request.properties.size() > MaxRoomTableSize)
        throw ViolationError("room properties that are too long");
    auto room = std::make_unique<HostedRoom>(request, _places, _outlet);
    if (!room->GetAdmissions().HasPlacesFor(session.userId, request.expectedUsers, _now)) {
        return Refuse(session, Code::SlotError, "Too few places for the expected users.");
    }
    if (!EnsureRoomSlot(session.network)) return Refuse(session, Code::ServerFull, "No more rooms.");
    HostedRoom& added = *_rooms.Add(RoomKey(session, request.name), std::move(room));
    Enter(session, added, request.nickName, request.expectedUsers, true);
}

void Hall::Enter(Session& session, HostedRoom& room, const std::string& nickName, const Texts& expectedUsers,
                 bool created) {
    LoosenFormerPlace(session);
    const Admissions& admissions = room.GetAdmissions();
    while (const auto player = admissions.FindPlayerToRemove(session.userId, expectedUsers, _now))
        FreePlace(room, *player);
    session.room = &room;
    session.actorNumber = room.Enter({session.network, session.connection}, session.userId, nickName,
                                     expectedUsers, created, _now);
    room.PackStreamsOf(session.actorNumber, session.packsStreams);
}

void Hall::LoosenFormerPlace(const Session& session) {
    std::vector<Member*> visitors;
    for (const auto& [key, room] : _rooms) {
        const auto found = room->GetAdmissions().FindBriefVisitors(session.network, session.openedAt);
        visitors.insert(visitors.end(), found.begin(), found.end());
    }
    // Prefer the user's own former place.
    const auto former = std::ranges::min_element(visitors, {}, [&](const Member* visitor) {
        return std::pair(visitor->userId != session.userId, visitor->firstAwayAt);
    });
    if (former != visitors.end()) (*former)->isLoose = true;
}

void Hall::Handle(Session& session, const EnterRandomRoom& request) {
    if (session.room || session.IsWaiting()) {
        return Refuse(session, Code::OperationNotAllowedInCurrentState,
                      "The client is already in a room or waiting for one.");
    }
    if (!IsValidNickName(request.nickName)) throw ViolationError("an invalid nick name");
    CheckSearch(request.expectedProperties.size() + request.filter.size());
    CheckTable(request.expectedProperties);
    std::optional<LobbyFilter> filter;
    if (!request.filter.empty()) filter = LobbyFilter::Parse(request.filter);
    if ((!request.filter.empty() && !filter) || !CanBeExpected(request.expectedUsers)) {
        return Refuse(session, Code::InvalidOperation, "Invalid filter, or too many expected users.");
    }
    for (HostedRoom* const room : RoomsFor(session)) {
        // Skip rooms where others from the same network come and go all the time: the player would have to
        // wait in line there.
        Admissions& admissions = room->GetAdmissions();
        if (admissions.Suits(request, filter, session.userId, _now) &&
            admissions.TryAdmit(session.network, _now)) {
            return Enter(session, *room, request.nickName, request.expectedUsers, false);
        }
    }
    if (request.fallback.empty()) return Refuse(session, Code::NoRandomMatchFound, "No room matches.");
    Reader reader(request.fallback);
    Handle(session, ReadMessage<EnterRoom>(reader));
}

std::vector<HostedRoom*> Hall::RoomsFor(const Session& session) const {
    const std::string world = RoomKey(session, {});
    std::vector<HostedRoom*> rooms;
    for (const auto& [key, room] : _rooms) {
        if (key.starts_with(world)) rooms.push_back(room.get());
    }
    return rooms;
}

bool Hall::HasBetterRoom(const Session& session, const std::string& filterText) const {
    const auto filter = LobbyFilter::Parse(filterText);
    if (!filter) return false;
    const Admissions& own = session.room->GetAdmissions();
    const EnterRandomRoom request = own.MakeSimilarRoomRequest();
    // Players whose match has progressed further, or from whom this room is hidden, might never come here. If
    // this player stayed as well, they would wait for each other.
    const auto staysAway = [&](const HostedRoom& room) {
        return room.GetAdmissions().Progress() > own.Progress() ||
               std::ranges::any_of(room.GetMembers(),
                                   [&](const auto& player) { return own.IsHiddenFor(player->userId); });
    };
    // Waiting is pointless in a room that searches cannot find, and for a player who wants to leave despite
    // having company.
    const bool waitsForOthers = session.room->GetMembers().size() == 1 && own.CanBeFound(_now);
    bool isOlder = true;
    for (HostedRoom* const room : RoomsFor(session)) {
        if (room == session.room) {
            isOlder = false;
        } else if (room->ReadyCount() > 0 &&
                   room->GetAdmissions().Suits(request, filter, session.userId, _now) &&
                   (isOlder || !waitsForOthers || room->ReadyCount() > 1 || staysAway(*room))) {
            return true;
        }
    }
    return false;
}

void Hall::Handle(Session& session, const ReenterRoom& request) {
    if (session.room)
        return Refuse(session, Code::OperationNotAllowedInCurrentState, "The client is already in a room.");
    HostedRoom* room = FindRoom(session, request.name);
    if (!room) return Refuse(session, Code::GameDoesNotExist, "The room has ended.");
    std::optional<ConnectionId> replaced;
    if (!room->Reenter(session.connection, request, _now, replaced)) {
        return Refuse(session, Code::JoinFailedWithRejoinerNotFound, "The player can no longer return.");
    }
    session.room = room;
    session.actorNumber = request.actorNumber;
    room->PackStreamsOf(session.actorNumber, session.packsStreams);
    if (replaced) {
        _sessions.erase(*replaced);
        _outlet.Close(*replaced, DisconnectCause::InternalReceiveException);
    }
}

void Hall::Handle(Session& session, const LeaveRoom&) {
    // The player leaves for the better room. If somebody stays here, searches must not lead back.
    if (std::exchange(session.hasBetterRoom, false) && session.room)
        session.room->GetAdmissions().HideFrom(session.userId, _now);
    LeaveRoomOf(session);
    Answer(session, RoomLeft());
}

void Hall::Handle(Session& session, const ClosePlayer& request) {
    HostedRoom& room = *session.room;
    const Member* const player = room.Find(request.actorNumber);
    if (session.actorNumber != room.Master() || !player) return;
    room.GetAdmissions().HideFrom(player->userId, _now);
    FreePlace(room, request.actorNumber);
    RemoveEmptyRooms();
}

}  // namespace Realtime

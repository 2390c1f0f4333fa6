#include "realtime/server/HostedRoom.h"

#include <algorithm>
#include <random>

#include "realtime/Limits.h"
#include "realtime/Names.h"
#include "realtime/Player.h"
#include "realtime/Times.h"

namespace Realtime {

using namespace Wire;

namespace {

constexpr size_t MaxLogSize = 4 << 20;
constexpr size_t MaxMethodLength = 256;
// In ms.
constexpr std::int32_t MaxTimeToLive = 300'000;  // a room exists for as long as a place in it is kept
/// How long others wait for a silent master who has not started the match.
constexpr Milliseconds MasterStartLimit = 5000;
/// How long players must have been ready before they can replace the master, who may be about to start.
constexpr Milliseconds HeadStart = 1000;

PlayerRecord RecordOf(const Member& member) {
    return {member.actorNumber, member.userId, member.nickName, !member.connection,
            member.properties.Encode()};
}

std::uint64_t MakeSecret() {
    std::random_device random;
    return std::uint64_t(random()) << 32 | random();
}

}  // namespace

HostedRoom::HostedRoom(const EnterRoom& request, Places& places, Outlet& outlet)
    : _name(request.name),
      _maxPlayers(request.maxPlayers),
      _timeToLive(Milliseconds(std::clamp(request.playerTimeToLive, 0, MaxTimeToLive))),
      _properties(request.properties),
      _admissions(request, _members, _properties, _history),
      _places(places),
      _outlet(outlet) {}

// --- Joining and leaving ---

const Member* HostedRoom::Find(std::int32_t actorNumber) const {
    const auto member = std::ranges::find(_members, actorNumber, &Member::actorNumber);
    return member == _members.end() ? nullptr : member->get();
}

std::int32_t HostedRoom::ActiveCount() const {
    return std::int32_t(
        std::ranges::count_if(_members, [](const auto& member) { return !!member->connection; }));
}

std::int32_t HostedRoom::ReadyCount() const {
    return std::int32_t(
        std::ranges::count_if(_members, [](const auto& member) { return !!member->readySince; }));
}

std::int32_t HostedRoom::Enter(const Guest& guest, const std::string& userId, const std::string& nickName,
                               const Texts& expectedUsers, bool created, Milliseconds now) {
    _now = now;
    const Texts expectedBefore = _admissions.ExpectedNames();
    Member& joiner = *_members.emplace_back(std::make_unique<Member>(now));
    joiner.actorNumber = ++_lastActor;
    joiner.nickName = nickName;
    joiner.network = guest.network;
    const auto connection = ConnectionId(guest.connection);
    joiner.connection = connection;
    joiner.enteredAt = joiner.heardAt = now;
    _admissions.Expect(joiner, expectedUsers, created, now);
    joiner.userId = userId;  // set after Expect, which skips users who are already here
    joiner.seat.emplace(_places, _name, userId);
    joiner.secret = MakeSecret();
    joiner.groups.set(0);
    ChooseMaster();

    SendEvent(joiner.actorNumber, PlayerEntered{GetAttendance(), RecordOf(joiner)},
              {.except = joiner.actorNumber});

    RoomEntered answer = Describe(joiner);
    answer.created = created;
    _outlet.Send({&connection, 1}, Encode(answer), Channel::Ordered);

    // If the new player was expected, the answer still says so, because their client checks that in private
    // rooms. Now they have come.
    const bool wasNamed = _admissions.StopExpecting(userId);
    if (wasNamed || _admissions.ExpectedNames() != expectedBefore) SendExpectedUsers();
    return joiner.actorNumber;
}

RoomEntered HostedRoom::Describe(const Member& joiner) const {
    RoomEntered answer;
    answer.name = _name;
    answer.maxPlayers = _maxPlayers;
    answer.properties = _properties.Encode();
    answer.expectedUsers = _admissions.ExpectedNames();
    answer.actorNumber = joiner.actorNumber;
    answer.secret = joiner.secret;
    answer.master = _master;
    for (const auto& member : _members) answer.players.push_back(RecordOf(*member));
    answer.lastEvent = _lastEvent;
    for (const auto& [number, entry] : _history.Entries()) answer.cache.push_back(entry.event);
    return answer;
}

bool HostedRoom::Reenter(ConnectionId connection, const ReenterRoom& request, Milliseconds now,
                         std::optional<ConnectionId>& replaced) {
    _now = now;
    Member* member = FindMember(request.actorNumber);
    if (!member || member->secret != request.secret) return false;
    const std::uint32_t firstLogged = _log.empty() ? _lastEvent + 1 : _log.front().number;
    if (request.lastEvent + 1 < firstLogged || request.lastEvent > _lastEvent) return false;

    replaced = member->connection;
    if (!replaced) member->enteredAt += now - member->awaySince;
    member->heardAt = now;
    member->connection = connection;
    RoomReentered answer;
    answer.lastMessage = member->lastMessage;
    answer.wasAway = !replaced;
    answer.playerCount = ActiveCount();
    for (const LoggedEvent& logged : _log) {
        if (logged.number > request.lastEvent && logged.receivers.Include(member->actorNumber)) {
            answer.events.push_back(logged.event);
        }
    }
    _outlet.Send({&connection, 1}, Encode(answer), Channel::Ordered);
    if (!replaced) {
        ChooseMaster();
        SendEvent(0, PlayerBack{GetAttendance(), member->actorNumber});
    }
    return true;
}

void HostedRoom::HandleDisconnect(std::int32_t actorNumber, Milliseconds now) {
    _now = now;
    Member* member = FindMember(actorNumber);
    if (!member) return;
    if (_timeToLive == 0) return Leave(actorNumber, now);
    member->connection.reset();
    member->readySince.reset();
    member->awaySince = now;
    if (member->firstAwayAt == 0) member->firstAwayAt = now;
    ChooseMaster();
    SendEvent(0, PlayerAway{GetAttendance(), actorNumber});
}

void HostedRoom::Leave(std::int32_t actorNumber, Milliseconds now) {
    _now = now;
    Member* const leaver = FindMember(actorNumber);
    const bool areFewerExpected = leaver && _admissions.ForgetVisitor(*leaver, now);
    std::erase_if(_members, [&](const auto& member) { return member->actorNumber == actorNumber; });
    ChooseMaster();
    // All clients destroy the player's views when they receive PlayerLeft.
    for (const std::int32_t view : _history.ViewsOf(actorNumber)) RemoveView(view);
    _history.KeepCallsOf(actorNumber);
    SendEvent(0, PlayerLeft{GetAttendance(), actorNumber});
    if (areFewerExpected) SendExpectedUsers();
}

void HostedRoom::Expire(Milliseconds now) {
    _now = now;
    if (_admissions.Expire(now)) SendExpectedUsers();
    RelieveSilentMaster();
    SendNewSamples();
    for (size_t i = _members.size(); i-- > 0;) {
        const Member& member = *_members[i];
        if (!member.connection && now - member.awaySince >= _timeToLive) Leave(member.actorNumber, now);
    }
}

void HostedRoom::ChooseMaster() {
    const Member* master = Find(_master);
    if (master && master->connection) return;
    const Member* next = nullptr;  // the first connected one, preferably one who has loaded the match
    for (const auto& member : _members) {
        if (member->connection && (!next || (member->readySince && !next->readySince))) next = member.get();
    }
    SetMaster(next ? next->actorNumber : 0);
}

void HostedRoom::SetMaster(std::int32_t master) {
    _master = master;
    _masterSince = _now;
    _admissions.ResetVisibility();
    _maxTableSize = (_properties.Size() + MaxRoomTableSize) / 2;
}

void HostedRoom::RelieveSilentMaster() {
    const Member* const master = Find(_master);
    const bool hasBegun = _admissions.HasBegun();
    // In a running match, the master may be silent for longer, because of a phone call for example.
    if (!master || (hasBegun && _now - master->heardAt < MasterSilence)) return;
    // A substitute had already loaded the match: they can start it at once, or never will, no matter what
    // else they send. Once the match has begun, they get further chances, because a phone may ring again and
    // again.
    const auto hasUsedChance = [&](const Member& member) { return member.isSubstitute && !hasBegun; };
    const Milliseconds lastSign =
        hasUsedChance(*master) ? _masterSince : std::max(master->heardAt, _masterSince);
    if (_now - lastSign < MasterStartLimit) return;
    const auto next = std::ranges::find_if(_members, [&](const auto& member) {
        const bool waits = member->readySince && _now - *member->readySince >= HeadStart &&
                           _now - member->enteredAt >= MasterStartLimit && !member->IsSilent(_now);
        return waits && !hasUsedChance(*member) &&
               (hasUsedChance(*master) || member->heardAt > master->heardAt);
    });
    if (next == _members.end()) return;
    (*next)->isSubstitute = true;
    SetMaster((*next)->actorNumber);
    SendEvent(0, MasterChanged{GetAttendance()});
}

// --- Events ---

template <class Message>
const Engine::Bytes& HostedRoom::SendEvent(std::int32_t sender, const Message& message, Receivers receivers) {
    const EventHeader header{++_lastEvent, std::uint32_t(_now), sender, sender != 0 && sender == _master,
                             false};
    return Deliver(header.number, Encode(header, message), receivers);
}

const Engine::Bytes& HostedRoom::Deliver(std::uint32_t number, Engine::Bytes event, Receivers receivers) {
    // A few bytes can request a long answer, which also fills the log that returning players need.
    if (Member* member = FindMember(receivers.only)) {
        const auto size = double(event.size());
        if (!member->corrections.Take(_now, size) && !_corrections.Take(member->network, _now, size))
            throw ViolationError("too many refused changes");
    }
    _receivers.clear();
    for (const auto& member : _members) {
        if (member->connection && receivers.Include(member->actorNumber)) {
            _receivers.push_back(*member->connection);
        }
    }
    if (!_receivers.empty()) _outlet.Send(_receivers, event, Channel::Ordered);

    constexpr size_t overhead = sizeof(LoggedEvent);
    _logSize += event.size() + overhead;
    _log.push_back({number, receivers, std::move(event)});
    while (_logSize > MaxLogSize && _log.size() > 1) {
        _logSize -= _log.front().event.size() + overhead;
        _log.pop_front();
    }
    return _log.back().event;
}

void HostedRoom::Repeat(const Engine::Bytes& event, std::int32_t receiver) {
    Reader reader(event);
    MessageId id;
    EventHeader header;
    reader(id, header);
    header.number = ++_lastEvent;
    header.isReplayed = true;
    Writer writer(event.size() + 8);
    writer(id, header);
    writer.WriteRaw(reader.TakeRest());
    Deliver(header.number, writer.Take(), {.only = receiver});
}

// --- Messages ---

void HostedRoom::Receive(std::int32_t actorNumber, MessageId id, Reader& reader, Milliseconds now) {
    _now = now;
    Member& sender = *FindMember(actorNumber);
    MessageHeader header;
    reader(header);
    if (header.number <= sender.lastMessage) return;  // resent after reconnecting, but it had arrived
    sender.lastMessage = header.number;
    sender.heardAt = now;
    if (header.expiresAt != 0 && std::int32_t(std::uint32_t(now) - header.expiresAt) > 0) return;

    switch (id) {
        case MessageId::Properties:
            return Handle(sender, ReadMessage<Properties>(reader));
        case MessageId::NickName:
            return Handle(sender, ReadMessage<NickName>(reader));
        case MessageId::ExpectedUsers:
            return Handle(sender, ReadMessage<ExpectedUsers>(reader));
        case MessageId::Instantiation:
            return Handle(sender, ReadMessage<Instantiation>(reader));
        case MessageId::Destruction:
            return Handle(sender, ReadMessage<Destruction>(reader));
        case MessageId::Call:
            return Handle(sender, ReadMessage<Call>(reader));
        case MessageId::Visibility:
            return Handle(sender, ReadMessage<Visibility>(reader));
        case MessageId::CallsRemoval:
            return Handle(sender, ReadMessage<CallsRemoval>(reader));
        case MessageId::Groups:
            return Handle(sender, ReadMessage<Groups>(reader));
        default:
            throw ViolationError("a message that no client sends in a room");
    }
}

void HostedRoom::Handle(Member& sender, Properties message) {
    // At the end of a match, the room's table contains the tables of all players, two levels further in.
    Reader reader(message.changes);
    reader.SkipTable(message.owner == 0 ? 0 : 2);
    reader.ExpectEnd();
    Member* owner = FindMember(message.owner);
    if (message.owner != 0 && !owner) return;
    EncodedTable& table = owner ? owner->properties : _properties;
    // The kind of match cannot change. Otherwise, a modified master client could make all others load one
    // level after another.
    static const std::vector<Key> settled{PropertyKeys::Mode,   PropertyKeys::Level,  PropertyKeys::Sandbox,
                                          PropertyKeys::Region, PropertyKeys::Access, PropertyKeys::Session};
    const auto mayMasterWrite = [&] {
        return owner ? EncodedTable::OnlySetsInteger(message.changes, Player::MvpCountKey)
                     : !EncodedTable::ContainsAny(message.changes, settled);
    };
    const bool isAllowed = owner == &sender || (IsMaster(sender) && mayMasterWrite());
    if (isAllowed && table.TryMerge(message.changes, owner ? MaxPlayerTableSize : _maxTableSize)) {
        SendEvent(sender.actorNumber, message);
    } else {
        message.changes = table.ValuesFor(message.changes);
        SendEvent(0, message, {.only = sender.actorNumber});
    }
}

void HostedRoom::Handle(Member& sender, NickName message) {
    if (CutNickName(message.name) != message.name) throw ViolationError("an invalid nick name");
    sender.nickName = message.name;
    SendEvent(sender.actorNumber, message);
}

void HostedRoom::Handle(Member& sender, ExpectedUsers) {
    if (IsMaster(sender) && _admissions.ClearExpectedUsers()) SendEvent(sender.actorNumber, ExpectedUsers());
}

void HostedRoom::Handle(Member& sender, Instantiation message) {
    CheckList(message.data);
    if (message.data.size() > MaxArgumentsSize || message.name.size() > MaxMethodLength) {
        throw ViolationError("instantiation data that is too long");
    }
    if (!message.HasFinitePose()) throw ViolationError("a position or rotation that is not finite");

    const std::int32_t owner = message.view / MaxViewIds;
    const bool isOwn = owner == 0 ? IsMaster(sender) : owner == sender.actorNumber;
    const bool isFree = !_history.HasView(message.view);
    const bool fits = owner != 0 || !_history.IsFullOfFormerPlayers();
    if (!isOwn || !isFree || !fits || message.view <= 0 || message.view % MaxViewIds == 0) {
        if (isFree) SendEvent(0, Destruction{message.view}, {.only = sender.actorNumber});
        return;
    }
    if (owner != 0 && _history.ViewsOf(owner).size() >= MaxViewsPerPlayer) {
        throw ViolationError("too many objects of one player");
    }
    const Engine::Bytes& event = SendEvent(sender.actorNumber, message, {.except = sender.actorNumber});
    if (message.group != 0) _viewsOfGroups.insert(message.view);
    _history.Add(_lastEvent, {message.view, sender.actorNumber, false, event});
}

bool HostedRoom::Controls(const Member& member, std::int32_t view) const {
    const std::int32_t owner = view / MaxViewIds;
    if (owner == member.actorNumber) return true;
    const Member* ownerMember = Find(owner);
    return IsMaster(member) && (owner == 0 || (ownerMember && !ownerMember->connection));
}

void HostedRoom::Handle(Member& sender, Destruction message) {
    if (!_history.HasView(message.view)) return;
    // Without the objects that all players share, nobody could finish the match or join it.
    const bool isShared = message.view < MaxViewIds && _admissions.IsListed(PropertyKeys::State);
    if (Controls(sender, message.view) && !isShared) {
        RemoveView(message.view);
        SendEvent(sender.actorNumber, message, {.except = sender.actorNumber});
    } else {
        // The object is already gone on the sender's side: send it back.
        for (const std::uint32_t number : _history.NumbersOf(message.view)) {
            Repeat(_history.Entries().at(number).event, sender.actorNumber);
        }
    }
}

void HostedRoom::Handle(Member& sender, Call message) {
    CheckList(message.arguments);
    if (message.arguments.size() > MaxArgumentsSize || message.method.size() > MaxMethodLength) {
        throw ViolationError("a call that is too long");
    }
    if (!_history.HasView(message.view)) return;
    const Engine::Bytes& event = SendEvent(sender.actorNumber, message);
    if (message.isBuffered) _history.Add(_lastEvent, {message.view, sender.actorNumber, true, event});
}

void HostedRoom::Handle(Member& sender, Visibility message) {
    if (IsMaster(sender)) {
        _admissions.SetVisible(message.visible);
    } else if (message.visible) {
        _admissions.ShowTo(sender.userId);
    } else {
        _admissions.HideFrom(sender.userId, _now);
    }
}

void HostedRoom::Handle(Member& sender, CallsRemoval message) {
    if (!IsMaster(sender)) return;
    if (message.events.empty()) {
        // Players may not remove calls on their own objects: late joiners would know neither that these
        // players are alive nor how often they have been hit.
        const bool isOwn = message.view / MaxViewIds == sender.actorNumber;
        if (!isOwn && Controls(sender, message.view)) _history.RemoveCalls(message.view);
        return;
    }
    for (const std::uint32_t number : std::exchange(message.events, {})) {
        if (_history.RemoveCall(number)) message.events.push_back(number);
    }
    if (!message.events.empty()) SendEvent(sender.actorNumber, message);  // clients may not have run them yet
}

void HostedRoom::Handle(Member& sender, Groups message) {
    for (const std::uint8_t group : message.stop) sender.groups.reset(group);
    for (const std::uint8_t group : message.start) sender.groups.set(group);
    sender.groups.set(0);
    if (message.stop.empty() && message.start.empty()) sender.readySince = _now;
}

void HostedRoom::RemoveView(std::int32_t view) {
    _history.RemoveView(view);
    _viewsOfGroups.erase(view);
    _sampler.Forget(view);
}

// --- Streams ---

void HostedRoom::RelayStream(std::int32_t actorNumber, MessageId id, Reader& reader, Milliseconds now) {
    PackedStream item;
    if (id == PackedStream::Id) {
        reader(item);
    } else {
        StreamHeader header;
        reader(header);
        item = {.view = header.view, .sequence = header.sequence, .group = header.group};
    }
    item.time = std::uint32_t(now);
    const Engine::ByteView values = reader.TakeRest();
    if (values.size() > MaxStreamSize) throw ViolationError("a stream item that is too long");
    if (item.sample == 0) CheckList(values);  // clients check packed ones when they read them
    if (item.view / MaxViewIds != actorNumber || !_history.HasView(item.view)) return;
    if (!_viewsOfGroups.contains(item.view)) item.group = 0;

    const auto send = [&](bool packed, auto encode) {
        _receivers.clear();
        for (const auto& member : _members) {
            if (member->connection && member->actorNumber != actorNumber && member->groups[item.group] &&
                member->packsStreams == packed)
                _receivers.push_back(*member->connection);
        }
        if (_receivers.empty()) return;
        const Engine::Bytes message = encode();
        if (!message.empty()) _outlet.Send(_receivers, message, Channel::Unreliable);
    };
    send(true, [&] {
        Writer writer(values.size() + 16);
        writer(PackedStream::Id, item);
        writer.WriteRaw(values);
        return writer.Take();
    });
    send(false, [&] {
        Engine::Bytes plain;
        if (!_sampler.Known().Unpack(item.view, item.sample, values, plain)) return Engine::Bytes();
        return PlainStream(item, plain);
    });
    if (FindMember(actorNumber)->packsStreams) _sampler.HandleItem(item, values, now);
}

void HostedRoom::PackStreamsOf(std::int32_t actorNumber, bool packs) {
    Member& member = *FindMember(actorNumber);
    member.packsStreams = packs;
    if (packs) _outlet.Send({&*member.connection, 1}, Encode(_sampler.All()), Channel::Ordered);
}

void HostedRoom::SendNewSamples() {
    const auto update = _sampler.TakeNewSamples(_now);
    if (!update) return;
    _receivers.clear();
    for (const auto& member : _members) {
        if (member->connection && member->packsStreams) _receivers.push_back(*member->connection);
    }
    if (!_receivers.empty()) _outlet.Send(_receivers, Encode(*update), Channel::Ordered);
}

}  // namespace Realtime

#include "realtime/server/Admissions.h"

#include <algorithm>
#include <set>

#include "realtime/Names.h"

namespace Realtime {

using namespace Wire;

namespace {

constexpr size_t MaxHiddenFor = 200;
// In ms.
/// A player who leaves earlier than this was only a brief visitor.
constexpr Milliseconds TrialTime = 20'000;
/// How long searches lead to a room whose match has not begun: its players may be loading it.
constexpr Milliseconds LoadingGracePeriod = 10'000;

/// Whether the player is disconnected and has hardly been here.
bool WasBrief(const Member& member) {
    return !member.connection && member.TimeInRoom(member.awaySince) < TrialTime;
}

}  // namespace

Admissions::Admissions(const EnterRoom& creation, const Members& members, const EncodedTable& properties,
                       const RoomHistory& history)
    : _maxPlayers(creation.maxPlayers),
      _lobby(creation.lobby),
      _lobbyKeys(creation.lobbyKeys),
      _isOpen(creation.open),
      _isMadeVisible(creation.visible),
      _isVisible(creation.visible),
      _members(members),
      _properties(properties),
      _history(history) {}

// --- Places ---

const Member* Admissions::FindUser(const std::string& userId) const {
    const auto member = std::ranges::find(_members, userId, &Member::userId);
    return member == _members.end() ? nullptr : member->get();
}

size_t Admissions::MissingPlaces(const std::string& userId, const Texts& expectedUsers) const {
    if (_maxPlayers == 0) return 0;
    std::set<std::string> waiting(expectedUsers.begin(), expectedUsers.end());
    for (const Expected& expected : _expected) waiting.insert(expected.userId);
    waiting.insert(userId);
    for (const auto& member : _members) waiting.erase(member->userId);
    const size_t needed = _members.size() + waiting.size();
    return needed - std::min<size_t>(needed, _maxPlayers);
}

std::vector<std::int32_t> Admissions::LoosePlaces(const Texts& expectedUsers, Milliseconds now) const {
    std::vector<std::int32_t> loose;
    for (const auto& member : _members) {
        const bool isLoose = (member->isLoose && WasBrief(*member)) || member->IsSilent(now);
        if (!isLoose || std::ranges::count(expectedUsers, member->userId) > 0) continue;
        loose.push_back(member->actorNumber);
    }
    return loose;
}

bool Admissions::HasPlacesFor(const std::string& userId, const Texts& expectedUsers, Milliseconds now) const {
    return MissingPlaces(userId, expectedUsers) <= LoosePlaces(expectedUsers, now).size();
}

std::optional<std::int32_t> Admissions::FindPlayerToRemove(const std::string& userId,
                                                           const Texts& expectedUsers,
                                                           Milliseconds now) const {
    const std::vector<std::int32_t> loose = LoosePlaces(expectedUsers, now);
    if (loose.empty() || MissingPlaces(userId, expectedUsers) == 0) return std::nullopt;
    return loose.front();
}

std::vector<Member*> Admissions::FindBriefVisitors(const std::string& network, Milliseconds before) const {
    std::vector<Member*> visitors;
    for (const auto& member : _members) {
        const bool isOne = WasBrief(*member) && member->network == network && member->firstAwayAt <= before;
        if (isOne && !member->isLoose) visitors.push_back(member.get());
    }
    return visitors;
}

// --- Expected players ---

Texts Admissions::ExpectedNames() const {
    Texts names;
    for (const Expected& expected : _expected) names.push_back(expected.userId);
    return names;
}

void Admissions::Expect(const Member& by, const Texts& users, bool isCreator, Milliseconds now) {
    // New players may reserve no more than half of the places for others. Otherwise, one of them could fill
    // the match of somebody who waits alone by expecting friends who do not exist.
    const auto mayKeepOne = [&] {
        const auto kept = std::ranges::count_if(_expected, [](const Expected& e) { return e.until != 0; });
        const bool isEnough = _maxPlayers != 0 && kept >= _maxPlayers / 2;
        return !isEnough && _expectations.Take(by.network, now);  // the network's limit for reservations
    };
    for (const std::string& user : users) {
        if (FindUser(user) || std::ranges::count(_expected, user, &Expected::userId) > 0) continue;
        if (!isCreator && !mayKeepOne()) continue;
        _expected.push_back({user, by.actorNumber, isCreator ? 0 : now + ExpectedFriendsTimeout});
    }
}

bool Admissions::StopExpecting(const std::string& userId) {
    return std::erase_if(_expected, [&](const Expected& e) { return e.userId == userId; }) > 0;
}

bool Admissions::ClearExpectedUsers() {
    return !std::exchange(_expected, {}).empty();
}

bool Admissions::ForgetVisitor(Member& visitor, Milliseconds now) {
    // Otherwise, players who send a lot and leave at once would start afresh with each visit.
    _newcomers.Drain(visitor.network, now, visitor.allowance.UsedAtFirst(now) * NewcomersAtOnce);
    if (visitor.TimeInRoom(now) >= TrialTime) return false;
    return std::erase_if(_expected, [&](const Expected& e) { return e.by == visitor.actorNumber; }) > 0;
}

bool Admissions::Expire(Milliseconds now) {
    return std::erase_if(_expected, [&](const Expected& e) { return e.until != 0 && now >= e.until; }) > 0;
}

// --- Searches ---

bool Admissions::Suits(const EnterRandomRoom& request, const std::optional<LobbyFilter>& filter,
                       const std::string& userId, Milliseconds now) const {
    const auto isActive = [](const auto& member) { return member->connection.has_value(); };
    return _isOpen && _isVisible && !IsHiddenFor(userId) && _lobby == request.lobby &&
           (request.maxPlayers == 0 || request.maxPlayers == _maxPlayers) &&
           std::ranges::any_of(_members, isActive) &&
           (HasBegun() || now - _members.front()->enteredAt < LoadingGracePeriod) && !FindUser(userId) &&
           HasPlacesFor(userId, request.expectedUsers, now) &&
           _properties.Includes(request.expectedProperties) &&
           (!filter || filter->Matches([this](const char* key) { return Listed(key); }));
}

EnterRandomRoom Admissions::MakeSimilarRoomRequest() const {
    EnterRandomRoom request;
    request.expectedProperties = Encode(Table());
    request.maxPlayers = _maxPlayers;
    request.lobby = _lobby;
    return request;
}

bool Admissions::IsListed(const char* key) const {
    return std::ranges::count(_lobbyKeys, key) > 0;
}

Value Admissions::Listed(const char* key) const {
    const Engine::Bytes* value = _properties.Find(key);
    if (!value || !IsListed(key)) return {};
    return Reader(*value).ReadValue(nullptr);
}

std::uint8_t Admissions::Progress() const {
    const Value state = Listed(PropertyKeys::State);
    return state.Is<std::uint8_t>() ? state.As<std::uint8_t>() : 0;
}

bool Admissions::HasBegun() const {
    const Value state = Listed(PropertyKeys::State);
    const bool isAhead = state.Is<std::uint8_t>() && state.As<std::uint8_t>() == 0;
    return !isAhead && !_history.ViewsOf(0).empty();
}

void Admissions::HideFrom(const std::string& userId, Milliseconds now) {
    _hiddenFor[userId] = {now, Progress()};
    // One machine can send any number of visitors.
    if (_hiddenFor.size() <= MaxHiddenFor) return;
    _hiddenFor.erase(
        std::ranges::min_element(_hiddenFor, {}, [](const auto& entry) { return entry.second.since; }));
}

bool Admissions::IsHiddenFor(const std::string& userId) const {
    const auto hiding = _hiddenFor.find(userId);
    return hiding != _hiddenFor.end() && Progress() <= hiding->second.progress;
}

}  // namespace Realtime

#include "servers/players/PlayerWorld.h"

#include <algorithm>

#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"

namespace Servers {

namespace {

/// So long after a match it is known without the store. In ms.
constexpr std::uint64_t MatchMemory = 3'600'000;

/// In ms since 1970.
std::int64_t WallTime() {
    return std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1);
}

/// Forgets the entries that are over, once there are many. They would else grow with all accounts that have
/// ever come.
template <class Entries, class Condition>
void Prune(Entries& entries, std::size_t& many, Condition isOver) {
    if (entries.size() < many) return;
    std::erase_if(entries, [&](const auto& entry) { return isOver(entry.second); });
    many = std::max<std::size_t>(1000, 2 * entries.size());
}

}  // namespace

bool PlayerWorld::Pace::IsWhole(std::uint64_t now) const {
    return chatLines.IsWhole(now) && newFriends.IsWhole(now) && invitations.IsWhole(now) &&
           looks.IsWhole(now) && strangersLines.AreWhole(now) && strangersRequests.AreWhole(now);
}

PlayerWorld::Pace& PlayerWorld::PaceOf(AccountId player) {
    const std::uint64_t now = Engine::SteadyTime();
    Prune(_paces, _manyPaces, [now](const Pace& pace) { return pace.IsWhole(now); });
    return _paces[player];
}

void PlayerWorld::SetState(AccountId player, const Presence::State& state) {
    store.Players().Set(player, state);
    news.AddPlayer(player);
}

void PlayerWorld::Enter(AccountId player, bool isBackInMenu) {
    _online.insert(player);
    EndTimeInMatch(player);
    Lobby* const lobby = lobbies.Of(player);
    // After a lost connection his game may still search or play. If it does not, it says so itself.
    if (isBackInMenu && lobby && lobby->Owner() == player) lobby->isIdle = true;
    SetState(player, {.isOnline = true, .lobby = lobby ? lobby->id : "", .match = ""});
}

void PlayerWorld::Leave(AccountId player) {
    _online.erase(player);
    EndTimeInMatch(player);
    Presence::State state = store.Players().Get(player);
    Lobby* const own = lobbies.Of(player);
    if (own && own->Owner() == player) own->isSearchInDoubt = !own->isIdle && state.match.empty();
    state.isOnline = false;
    state.match.clear();
    SetState(player, state);
}

void PlayerWorld::EndSearch(AccountId player) {
    Lobby* const own = lobbies.Of(player);
    if (!own || own->Owner() != player || !std::exchange(own->isSearchInDoubt, false)) return;
    own->isIdle = true;  // the others would wait for nothing
    news.AddLobby(*own);
}

void PlayerWorld::GiveUp(AccountId player) {
    LeaveLobby(player);
    for (Lobby* const lobby : lobbies.Inviting(player)) {
        std::erase(lobby->invited, player);
        news.AddLobby(*lobby);
    }
}

void PlayerWorld::CreateLobby(AccountId owner) {
    if (!lobbies.Of(owner)) JoinLobby(lobbies.Create(owner), owner);
}

void PlayerWorld::JoinLobby(Lobby& lobby, AccountId player) {
    if (lobbies.Of(player) != &lobby) LeaveLobby(player);
    lobbies.Join(lobby, player);
    Presence::State state = store.Players().Get(player);
    state.lobby = lobby.id;
    SetState(player, state);
}

void PlayerWorld::LeaveLobby(AccountId player) {
    Lobby* const lobby = lobbies.Of(player);
    if (!lobby) return;
    for (const AccountId member : lobby->members) news.AddLobbyOf(member);
    if (lobby->Owner() == player && lobby->members.size() > 1) {
        // His search has ended. A match goes on until the next owner is back in the menu.
        lobby->isIdle |= store.Players().Get(lobby->members[1]).match.empty();
    }
    lobbies.Leave(player);
    Presence::State state = store.Players().Get(player);
    state.lobby.clear();
    SetState(player, state);
}

bool PlayerWorld::IsIn(const std::string& room, AccountId player) const {
    return isInRoom && isInRoom(room.substr(room.find('%') + 1), player);
}

PlayerWorld::Match& PlayerWorld::MatchOf(AccountId player) {
    const auto known = _matches.find(player);
    if (known != _matches.end()) return known->second;
    Match match;
    if (const auto kept = store.Matches().Find(player)) {
        const std::uint64_t now = Engine::SteadyTime();
        const std::int64_t longest = 2 * std::int64_t(shortestMatch.count());
        const std::int64_t pause = std::clamp<std::int64_t>(kept->nextRewards - WallTime(), 0, longest);
        match = {
            .room = kept->room,
            .entered = now - std::min(now, std::uint64_t(kept->seconds) * 1000),
            .left = now,
            .wasThere = true,
            .isRewarded = kept->isRewarded,
            .rewards = {.statistics = kept->statistics, .experience = kept->experience, .drops = kept->drops},
            .nextRewards = now + std::uint64_t(pause)};
        const Engine::Json given = Engine::Json::Parse(kept->given);
        for (const auto& [number, drop] : given.AsMap()) {
            match.rewards.given[Engine::TryParse<int>(number).value_or(0)] = drop.AsMap();
        }
    }
    return _matches[player] = std::move(match);
}

void PlayerWorld::Keep(AccountId player, const Match& match) {
    if (!match.wasThere) return;
    Engine::JsonMap given;
    for (const auto& [number, drop] : match.rewards.given) given.Set(std::to_string(number), drop);
    const std::int64_t pause = std::int64_t(match.nextRewards) - std::int64_t(Engine::SteadyTime());
    store.Matches().Set(player, {.room = match.room,
                                 .seconds = SecondsInMatch(player),
                                 .isRewarded = match.isRewarded,
                                 .statistics = match.rewards.statistics,
                                 .experience = match.rewards.experience,
                                 .drops = match.rewards.drops,
                                 .given = Engine::Json(given).Write(),
                                 .nextRewards = WallTime() + pause});
}

PlayerWorld::Rewards& PlayerWorld::RewardsOf(AccountId player) {
    Match& match = MatchOf(player);
    // One may come too soon: he may have left another one early, for which he has his statistics.
    const std::uint64_t latest = Engine::SteadyTime() + std::uint64_t(shortestMatch.count());
    if (match.isRewarded || match.room.empty() || latest < match.nextRewards) return match.rewards;
    match.wasThere = match.wasThere || IsIn(match.room, player);
    if (!match.wasThere) return match.rewards;
    match.isRewarded = true;
    // It counts from the beginning of this one: he may join the next one shortly before its end, or be in it
    // already, because he was not connected and asks late.
    match.nextRewards = std::max(match.nextRewards, match.entered) + std::uint64_t(shortestMatch.count());
    return match.rewards = {.statistics = 1, .experience = 1, .drops = 2};
}

void PlayerWorld::GiveRewards(AccountId player, const std::function<void(Rewards&)>& give) {
    Match& match = _matches.at(player);
    const Rewards before = match.rewards;
    try {
        Transaction change(store);
        give(match.rewards);
        Keep(player, match);
        change.Commit();
    } catch (...) {
        match.rewards = before;
        throw;
    }
}

void PlayerWorld::EnterMatch(AccountId player, const std::string& room) {
    Prune(_matches, _manyMatches, [now = Engine::SteadyTime()](const Match& match) {
        return match.room.empty() || (match.left && now - *match.left > MatchMemory);
    });
    Match& match = MatchOf(player);
    if (!room.empty() && room != match.room) {
        match = {.room = room,
                 .entered = Engine::SteadyTime(),
                 .left = {},
                 .wasThere = IsIn(room, player),
                 .rewards = {},
                 .nextRewards = match.nextRewards};
        Engine::Guard("keeping a player's match", [&] { Keep(player, match); });
    }
    if (room.empty()) {
        EndTimeInMatch(player);
    } else {
        match.left.reset();  // he may be back
    }
    Presence::State state = store.Players().Get(player);
    if (state.match == room) return;
    state.match = room;
    SetState(player, state);
}

bool PlayerWorld::IsLatestMatch(AccountId player, const std::string& room) {
    return MatchOf(player).room == room;
}

int PlayerWorld::SecondsInMatch(AccountId player) const {
    const auto match = _matches.find(player);
    if (match == _matches.end()) return 0;
    return int((match->second.left.value_or(Engine::SteadyTime()) - match->second.entered) / 1000);
}

void PlayerWorld::EndTimeInMatch(AccountId player) {
    const auto match = _matches.find(player);
    if (match == _matches.end() || match->second.left) return;
    match->second.left = Engine::SteadyTime();
    Engine::Guard("keeping a player's match", [&] { Keep(player, match->second); });
}

std::vector<AccountId> PlayerWorld::FellowPlayers(AccountId player) const {
    const std::string match = store.Players().Get(player).match;
    // Anybody can say that he is in a match. He would read what its teams write, and hundreds could write
    // too.
    const auto isThere = [&](AccountId other) { return !isInRoom || IsIn(match, other); };
    std::vector<AccountId> fellows;
    if (match.empty() || !isThere(player)) return fellows;
    for (const AccountId other : _online) {
        if (store.Players().Get(other).match == match && isThere(other)) fellows.push_back(other);
    }
    return fellows;
}

}  // namespace Servers

#include "servers/players/PlayerWorld.h"

#include <algorithm>

#include "servers/players/Prune.h"

namespace Servers {

bool PlayerWorld::RateLimits::IsWhole(std::uint64_t now) const {
    return chatLines.IsWhole(now) && newFriends.IsWhole(now) && invitations.IsWhole(now) &&
           profileChanges.IsWhole(now) && strangersLines.AreWhole(now) && strangersRequests.AreWhole(now);
}

PlayerWorld::RateLimits& PlayerWorld::RateLimitsOf(AccountId player) {
    const std::uint64_t now = Engine::SteadyTime();
    Prune(_rateLimits, _pruneSize, [now](const RateLimits& pace) { return pace.IsWhole(now); });
    return _rateLimits[player];
}

void PlayerWorld::SetState(AccountId player, const Presence::State& state) {
    store.Players().Set(player, state);
    pushQueue.AddPlayer(player);
}

void PlayerWorld::Enter(AccountId player, bool isBackInMenu) {
    _online.insert(player);
    rewards.Leave(player);
    Lobby* const lobby = lobbies.Of(player);
    // After a lost connection, the game may still be searching or playing. If not, it reports this itself.
    if (isBackInMenu && lobby && lobby->Owner() == player) lobby->isIdle = true;
    SetState(player, {.isOnline = true, .lobby = lobby ? lobby->id : "", .match = ""});
}

void PlayerWorld::Leave(AccountId player) {
    _online.erase(player);
    rewards.Leave(player);
    Presence::State state = store.Players().Get(player);
    Lobby* const own = lobbies.Of(player);
    if (own && own->Owner() == player) own->isSearchInterrupted = !own->isIdle && state.match.empty();
    state.isOnline = false;
    state.match.clear();
    SetState(player, state);
}

void PlayerWorld::EndSearch(AccountId player) {
    Lobby* const own = lobbies.Of(player);
    if (!own || own->Owner() != player || !std::exchange(own->isSearchInterrupted, false)) return;
    own->isIdle = true;  // otherwise the others would wait in vain
    pushQueue.AddLobby(*own);
}

void PlayerWorld::RemoveAbsentPlayer(AccountId player) {
    LeaveLobby(player);
    for (Lobby* const lobby : lobbies.Inviting(player)) {
        std::erase(lobby->invited, player);
        pushQueue.AddLobby(*lobby);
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
    for (const AccountId member : lobby->members) pushQueue.AddLobbyOf(member);
    if (lobby->Owner() == player && lobby->members.size() > 1) {
        // The owner's search has ended. A match continues until the next owner is back in the menu.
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

void PlayerWorld::EnterMatch(AccountId player, const std::string& room) {
    rewards.Enter(player, room);
    Presence::State state = store.Players().Get(player);
    if (state.match == room) return;
    state.match = room;
    SetState(player, state);
}

std::vector<AccountId> PlayerWorld::FellowPlayers(AccountId player) const {
    const std::string match = store.Players().Get(player).match;
    // Any client can claim to be in a match. Without this check, it could read what the teams write, and
    // write to them.
    const auto isThere = [&](AccountId other) { return !isInRoom || IsIn(match, other); };
    std::vector<AccountId> fellows;
    if (match.empty() || !isThere(player)) return fellows;
    for (const AccountId other : _online) {
        if (store.Players().Get(other).match == match && isThere(other)) fellows.push_back(other);
    }
    return fellows;
}

}  // namespace Servers

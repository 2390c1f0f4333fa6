#include "servers/players/Lobbies.h"

#include <algorithm>

#include "engine/runtime/Guid.h"

namespace Servers {

bool Lobby::HasMember(AccountId player) const {
    return std::ranges::find(members, player) != members.end();
}

bool Lobby::HasInvited(AccountId player) const {
    return std::ranges::find(invited, player) != invited.end();
}

void Lobby::Ban(AccountId player) {
    banned.insert(player);
    // Otherwise the owner would have to kick the player's guests one by one.
    std::erase_if(invited, [&](AccountId guest) {
        std::set<AccountId>& theirs = inviters[guest];
        return theirs.erase(player) > 0 && theirs.empty();
    });
}

Lobby* Lobbies::Of(AccountId player) {
    const auto id = _lobbyOf.find(player);
    return id == _lobbyOf.end() ? nullptr : &_lobbies.at(id->second);
}

Lobby* Lobbies::Find(const std::string& id) {
    const auto lobby = _lobbies.find(id);
    return lobby == _lobbies.end() ? nullptr : &lobby->second;
}

Lobby& Lobbies::Create(AccountId owner) {
    const std::string id = Engine::NewGuid();
    Lobby& lobby = _lobbies[id];
    lobby.id = id;
    Join(lobby, owner);
    return lobby;
}

void Lobbies::Join(Lobby& lobby, AccountId player) {
    if (lobby.HasMember(player)) return;
    Leave(player);
    lobby.members.push_back(player);
    std::erase(lobby.invited, player);
    _lobbyOf[player] = lobby.id;
}

void Lobbies::Leave(AccountId player) {
    Lobby* const lobby = Of(player);
    if (!lobby) return;
    _lobbyOf.erase(player);
    std::erase(lobby->members, player);
    lobby->former.insert(player);
    if (lobby->members.empty()) _lobbies.erase(std::string(lobby->id));
}

std::vector<Lobby*> Lobbies::Inviting(AccountId player) {
    std::vector<Lobby*> inviting;
    for (auto& [id, lobby] : _lobbies) {
        if (lobby.HasInvited(player)) inviting.push_back(&lobby);
    }
    return inviting;
}

}  // namespace Servers

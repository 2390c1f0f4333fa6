#include "tarnwick/backend/client/models/BackendLobby.h"

#include <algorithm>

#include "engine/runtime/Error.h"

namespace Vornhelm::Brannic {

namespace {

using Users = BackendLobby::Users;

Users::const_iterator Find(const Users& users, const std::string& playerId) {
    return std::ranges::find_if(users, [&](const auto& user) { return user->Id() == playerId; });
}

std::shared_ptr<BackendUser> Get(const Users& users, const std::string& playerId) {
    const auto found = Find(users, playerId);
    if (found == users.end())
        throw Engine::InvalidOperationError("player " + playerId + " is not in the lobby");
    return *found;
}

void Add(Guarded<Users>& users, std::shared_ptr<BackendUser> added) {
    users.Change([&](Users& present) {
        if (Find(present, added->Id()) == present.end()) present.push_back(std::move(added));
    });
}

void Remove(Guarded<Users>& users, const std::string& playerId) {
    users.Change([&](Users& present) {
        const auto found = Find(present, playerId);
        if (found != present.end()) present.erase(found);
    });
}

bool Has(const Users& users, const std::string& playerId) {
    return Find(users, playerId) != users.end();
}

}  // namespace

BackendLobby::BackendLobby(std::string id, const std::string& ownerId, std::string name, LobbyType type,
                           bool joinable, std::int32_t maxMembers, DataMap data, Users members, Users invited,
                           std::shared_ptr<const GameServerRecord> gameServer,
                           std::shared_ptr<const GameRoomRecord> gameRoom)
    : _id(std::move(id)),
      _name(std::move(name)),
      _type(type),
      _joinable(joinable),
      _maxMembers(maxMembers),
      _data(std::move(data)),
      _members(std::move(members)),
      _invited(std::move(invited)),
      _owner(FindMember(ownerId)),
      _gameServer(std::move(gameServer)),
      _gameRoom(std::move(gameRoom)) {}

std::shared_ptr<BackendUser> BackendLobby::FindMember(const std::string& id) const {
    return Get(Members(), id);
}
bool BackendLobby::HasMember(const BackendUser& user) const {
    return Has(Members(), user.Id());
}
void BackendLobby::AddMember(std::shared_ptr<BackendUser> user) {
    Add(_members, std::move(user));
}
void BackendLobby::RemoveMember(const BackendUser& user) {
    Remove(_members, user.Id());
}

std::shared_ptr<BackendUser> BackendLobby::FindInvited(const std::string& id) const {
    return Get(Invited(), id);
}
bool BackendLobby::IsInvited(const BackendUser& user) const {
    return Has(Invited(), user.Id());
}
void BackendLobby::AddInvited(std::shared_ptr<BackendUser> user) {
    Add(_invited, std::move(user));
}
void BackendLobby::RemoveInvited(const BackendUser& user) {
    Remove(_invited, user.Id());
}

}  // namespace Vornhelm::Brannic

#pragma once

#include <map>
#include <optional>
#include <vector>

#include "tarnwick/backend/client/models/BackendUser.h"

namespace Vornhelm::Brannic {

struct GameServerRecord {
    std::string ServerId;
    std::string Host;
    std::int32_t Port = 0;
};

/// A party of players who gather before they play together. The backend's threads may change it while others
/// read.
class BackendLobby {
  public:
    enum class LobbyType : std::int32_t { Private, FriendsOnly, Public, Invisible };
    using DataMap = std::map<std::string, std::string>;
    using Users = std::vector<std::shared_ptr<BackendUser>>;

    /// Throws InvalidOperationError if the owner is not one of the members.
    BackendLobby(std::string id, const std::string& ownerId, std::string name, LobbyType type, bool joinable,
                 std::int32_t maxMembers, DataMap data, Users members, Users invited,
                 std::shared_ptr<const GameServerRecord> gameServer,
                 std::shared_ptr<const GameRoomRecord> gameRoom);

    std::string Id() const { return _id.Get(); }
    void SetId(std::string id) { _id.Set(std::move(id)); }
    std::string Name() const { return _name.Get(); }
    void SetName(std::string name) { _name.Set(std::move(name)); }
    LobbyType Type() const { return _type.Get(); }
    void SetType(LobbyType type) { _type.Set(type); }
    bool Joinable() const { return _joinable.Get(); }
    void SetJoinable(bool joinable) { _joinable.Set(joinable); }
    std::int32_t MaxMembers() const { return _maxMembers.Get(); }
    void SetMaxMembers(std::int32_t count) { _maxMembers.Set(count); }
    DataMap Data() const { return _data.Get(); }
    void SetData(DataMap data) { _data.Set(std::move(data)); }
    /// Null if none is assigned.
    std::shared_ptr<const GameServerRecord> GameServer() const { return _gameServer.Get(); }
    void SetGameServer(std::shared_ptr<const GameServerRecord> server) { _gameServer.Set(std::move(server)); }
    std::shared_ptr<const GameRoomRecord> GameRoom() const { return _gameRoom.Get(); }
    void SetGameRoom(std::shared_ptr<const GameRoomRecord> room) { _gameRoom.Set(std::move(room)); }

    // The players in it. SetOwner, FindMember and FindInvited throw InvalidOperationError if nobody there has
    // the ID.

    std::shared_ptr<BackendUser> Owner() const { return _owner.Get(); }
    std::string OwnerId() const { return Owner()->Id(); }
    void SetOwner(const std::string& playerId) { _owner.Set(FindMember(playerId)); }

    /// New members come last.
    Users Members() const { return _members.Get(); }
    std::shared_ptr<BackendUser> FindMember(const std::string& playerId) const;
    bool HasMember(const BackendUser& user) const;
    /// Does nothing if the player is already there.
    void AddMember(std::shared_ptr<BackendUser> user);
    void RemoveMember(const BackendUser& user);

    /// Players with an open invitation.
    Users Invited() const { return _invited.Get(); }
    std::shared_ptr<BackendUser> FindInvited(const std::string& playerId) const;
    bool IsInvited(const BackendUser& user) const;
    void AddInvited(std::shared_ptr<BackendUser> user);
    void RemoveInvited(const BackendUser& user);

  private:
    Guarded<std::string> _id, _name;
    Guarded<LobbyType> _type;
    Guarded<bool> _joinable;
    Guarded<std::int32_t> _maxMembers;
    Guarded<DataMap> _data;
    Guarded<Users> _members, _invited;
    Guarded<std::shared_ptr<BackendUser>> _owner;
    Guarded<std::shared_ptr<const GameServerRecord>> _gameServer;
    Guarded<std::shared_ptr<const GameRoomRecord>> _gameRoom;
};
ENUM_NAMES(BackendLobby::LobbyType, Private, FriendsOnly, Public, Invisible)
using LobbyType = BackendLobby::LobbyType;

}  // namespace Vornhelm::Brannic

#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>

#include "tarnwick/backend/client/core/ServiceBase.h"
#include "tarnwick/backend/client/models/FriendRecords.h"
#include "tarnwick/backend/client/remote/FriendsRemoteService.h"

namespace Vornhelm::Brannic {

class AvatarCache;

/// The local player's friends, friend requests from others, and the search for players.
///
/// The server decides every relationship. The records of friends here are shared with the game, and follow
/// the server's answers and events.
class FriendsClient : public ServiceSingleton<FriendsClient> {
  public:
    using User = std::shared_ptr<BackendUser>;
    using Users = std::vector<User>;

    explicit FriendsClient(const std::shared_ptr<RpcSupport::RpcConnection>& connection);

    // What is known without asking the server.

    Users GetFriends() const;
    /// Returns null if the player is not a friend.
    User GetCachedFriend(const std::string& playerId) const;
    /// Requests that are waiting for the local player's answer. Throws InvalidOperationError before the first
    /// sign-in.
    std::int32_t GetFriendRequestCount() const;

    // Requests to the server.

    Engine::Task<Users> GetRelationships(std::vector<RelationshipStatus> statuses, std::int32_t offset,
                                         std::int32_t count);
    Engine::Task<std::int64_t> GetRelationshipCount(std::vector<RelationshipStatus> statuses);
    Engine::Task<Users> SearchPlayers(std::string text, std::int32_t offset, std::int32_t count);
    /// How many players the search finds.
    Engine::Task<std::int64_t> GetPlayersCount(std::string text);
    Engine::Task<User> GetFriendById(std::string playerId);

    // Changing a relationship. These also update the record that is passed as `user`.

    Engine::Task<> SendFriendRequest(std::string playerId);
    Engine::Task<> SendFriendRequest(User user);
    Engine::Task<> RevokeFriendRequest(User user);
    Engine::Task<> AcceptFriendRequest(User user);
    Engine::Task<> IgnoreFriendRequest(User user);
    Engine::Task<> BlockFriend(User user);
    Engine::Task<> UnblockFriend(User user);
    Engine::Task<> RemoveFriend(User user);

    // Events.

    ServiceEvent<FriendNameChangedEventArgs> FriendNameChanged;
    ServiceEvent<FriendStatusChangedEventArgs> FriendStatusChanged;
    ServiceEvent<FriendAvatarChangedEventArgs> FriendAvatarChanged;
    /// Raised right after each of the three above.
    ServiceEvent<User> FriendChanged;
    ServiceEvent<User> FriendAdded;
    ServiceEvent<User> FriendRemoved;
    ServiceEvent<User> FriendRequestReceived;
    /// With the ID of the player who has withdrawn their request.
    ServiceEvent<std::string> FriendRequestRevoked;
    ServiceEvent<FriendRequestCountEventArgs> FriendRequestCountChanged;

    void Load() override;

  private:
    class FriendsEventListener;
    using RelationshipCall = Protobuf::RelationshipStatus (FriendsRemoteService::*)(
        const std::string& playerId, const Engine::CancellationToken&) const;

    /// Makes the call, stores the relationship that it returns, and continues with `then`.
    Engine::Task<> Change(User user, RelationshipCall call, std::function<void(const User&)> then = {});
    void AddCachedFriend(const User& user);
    void RemoveCachedFriend(const User& user);
    void AddPendingRequest(const std::string& playerId);
    void RemovePendingRequest(const std::string& playerId);
    /// The function returns whether it has changed the IDs.
    void ChangePendingRequests(const std::function<bool(std::set<std::string>&)>& change);

    const FriendsRemoteService _remote;
    const std::shared_ptr<AvatarCache> _avatars;
    Guarded<std::map<std::string, User>> _friendsById;
    Guarded<std::optional<std::set<std::string>>>
        _pendingRequestIds;  // of players; nullopt before the first load
};

}  // namespace Vornhelm::Brannic

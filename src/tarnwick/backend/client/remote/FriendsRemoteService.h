#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Friends, friend requests and the search for players. The relationship operations return the new
/// relationship.
class FriendsRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit FriendsRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    /// Returns the players with one of these relationships to the local player.
    std::vector<Protobuf::RelatedPlayer> GetPlayerFriends(
        const std::vector<Protobuf::RelationshipStatus>& statuses, std::int32_t offset, std::int32_t count,
        const CancellationToken& token = {}) const;
    std::vector<std::string> GetPlayerFriendsIds(const std::vector<Protobuf::RelationshipStatus>& statuses,
                                                 const CancellationToken& token = {}) const;
    std::int64_t GetPlayerFriendsCount(const std::vector<Protobuf::RelationshipStatus>& statuses,
                                       const CancellationToken& token = {}) const;
    std::optional<Protobuf::RelatedPlayer> GetPlayerFriendById(const std::string& playerId,
                                                               const CancellationToken& token = {}) const;
    std::optional<Protobuf::Player> GetPlayerById(const std::string& playerId,
                                                  const CancellationToken& token = {}) const;
    Protobuf::OnlineStatus GetOnlineStatus(const std::string& playerId,
                                           const CancellationToken& token = {}) const;
    std::vector<Protobuf::RelatedPlayer> SearchPlayers(const std::string& text, std::int32_t offset,
                                                       std::int32_t count,
                                                       const CancellationToken& token = {}) const;
    /// How many players the search finds.
    std::int64_t GetPlayersCount(const std::string& text, const CancellationToken& token = {}) const;
    Protobuf::RelationshipStatus SendFriendRequest(const std::string& playerId,
                                                   const CancellationToken& token = {}) const;
    Protobuf::RelationshipStatus AcceptFriendRequest(const std::string& playerId,
                                                     const CancellationToken& token = {}) const;
    Protobuf::RelationshipStatus IgnoreFriendRequest(const std::string& playerId,
                                                     const CancellationToken& token = {}) const;
    Protobuf::RelationshipStatus RevokeFriendRequest(const std::string& playerId,
                                                     const CancellationToken& token = {}) const;
    Protobuf::RelationshipStatus RemoveFriend(const std::string& playerId,
                                              const CancellationToken& token = {}) const;
    Protobuf::RelationshipStatus BlockFriend(const std::string& playerId,
                                             const CancellationToken& token = {}) const;
    Protobuf::RelationshipStatus UnblockFriend(const std::string& playerId,
                                               const CancellationToken& token = {}) const;
    /// Returns one picture for each ID.
    std::vector<Protobuf::Avatar> GetAvatars(const std::vector<std::string>& avatarIds,
                                             const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic

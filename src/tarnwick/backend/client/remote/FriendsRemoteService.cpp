#include "tarnwick/backend/client/remote/FriendsRemoteService.h"

#include "protocol/backend/Common.pb.h"
#include "protocol/backend/Players.pb.h"
#include "protocol/backend/Relationships.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

FriendsRemoteService::FriendsRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "FriendsRemoteService") {}

std::vector<Protobuf::RelatedPlayer> FriendsRemoteService::GetPlayerFriends(
    const std::vector<Protobuf::RelationshipStatus>& statuses, std::int32_t offset, std::int32_t count,
    const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::RelatedPlayer>>("getPlayerFriends", token, statuses, offset, count);
}

std::vector<std::string> FriendsRemoteService::GetPlayerFriendsIds(
    const std::vector<Protobuf::RelationshipStatus>& statuses, const CancellationToken& token) const {
    return Invoke<std::vector<std::string>>("getPlayerFriendsIds", token, statuses);
}

std::int64_t FriendsRemoteService::GetPlayerFriendsCount(
    const std::vector<Protobuf::RelationshipStatus>& statuses, const CancellationToken& token) const {
    return Invoke<std::int64_t>("getPlayerFriendsCount", token, statuses);
}

std::optional<Protobuf::RelatedPlayer> FriendsRemoteService::GetPlayerFriendById(
    const std::string& playerId, const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::RelatedPlayer>>("getPlayerFriendById", token, playerId);
}

std::optional<Protobuf::Player> FriendsRemoteService::GetPlayerById(const std::string& playerId,
                                                                    const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::Player>>("getPlayerById", token, playerId);
}

Protobuf::OnlineStatus FriendsRemoteService::GetOnlineStatus(const std::string& playerId,
                                                             const CancellationToken& token) const {
    return Invoke<Protobuf::OnlineStatus>("getOnlineStatus", token, playerId);
}

std::vector<Protobuf::RelatedPlayer> FriendsRemoteService::SearchPlayers(
    const std::string& text, std::int32_t offset, std::int32_t count, const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::RelatedPlayer>>("searchPlayers", token, text, offset, count);
}

std::int64_t FriendsRemoteService::GetPlayersCount(const std::string& text,
                                                   const CancellationToken& token) const {
    return Invoke<std::int64_t>("getPlayersCount", token, text);
}

Protobuf::RelationshipStatus FriendsRemoteService::SendFriendRequest(const std::string& playerId,
                                                                     const CancellationToken& token) const {
    return Invoke<Protobuf::RelationshipStatus>("sendFriendRequest", token, playerId);
}

Protobuf::RelationshipStatus FriendsRemoteService::AcceptFriendRequest(const std::string& playerId,
                                                                       const CancellationToken& token) const {
    return Invoke<Protobuf::RelationshipStatus>("acceptFriendRequest", token, playerId);
}

Protobuf::RelationshipStatus FriendsRemoteService::IgnoreFriendRequest(const std::string& playerId,
                                                                       const CancellationToken& token) const {
    return Invoke<Protobuf::RelationshipStatus>("ignoreFriendRequest", token, playerId);
}

Protobuf::RelationshipStatus FriendsRemoteService::RevokeFriendRequest(const std::string& playerId,
                                                                       const CancellationToken& token) const {
    return Invoke<Protobuf::RelationshipStatus>("revokeFriendRequest", token, playerId);
}

Protobuf::RelationshipStatus FriendsRemoteService::RemoveFriend(const std::string& playerId,
                                                                const CancellationToken& token) const {
    return Invoke<Protobuf::RelationshipStatus>("removeFriend", token, playerId);
}

Protobuf::RelationshipStatus FriendsRemoteService::BlockFriend(const std::string& playerId,
                                                               const CancellationToken& token) const {
    return Invoke<Protobuf::RelationshipStatus>("blockFriend", token, playerId);
}

Protobuf::RelationshipStatus FriendsRemoteService::UnblockFriend(const std::string& playerId,
                                                                 const CancellationToken& token) const {
    return Invoke<Protobuf::RelationshipStatus>("unblockFriend", token, playerId);
}

std::vector<Protobuf::Avatar> FriendsRemoteService::GetAvatars(const std::vector<std::string>& avatarIds,
                                                               const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::Avatar>>("getAvatars", token, avatarIds);
}

}  // namespace Vornhelm::Brannic

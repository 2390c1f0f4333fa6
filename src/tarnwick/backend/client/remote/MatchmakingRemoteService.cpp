#include "tarnwick/backend/client/remote/MatchmakingRemoteService.h"

#include "protocol/backend/Common.pb.h"
#include "protocol/backend/Lobbies.pb.h"
#include "protocol/backend/Players.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

MatchmakingRemoteService::MatchmakingRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "MatchmakingRemoteService") {}

std::optional<Protobuf::Lobby> MatchmakingRemoteService::CreateLobby(const std::string& name,
                                                                     Protobuf::LobbyType type,
                                                                     std::int32_t maxMembers,
                                                                     const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::Lobby>>("createLobby", token, name, type, maxMembers);
}

std::optional<Protobuf::Lobby> MatchmakingRemoteService::JoinLobby(const std::string& lobbyId,
                                                                   const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::Lobby>>("joinLobby", token, lobbyId);
}

void MatchmakingRemoteService::LeaveLobby(const CancellationToken& token) const {
    Invoke<void>("leaveLobby", token);
}

std::optional<Protobuf::Lobby> MatchmakingRemoteService::GetLobby(const std::string& lobbyId,
                                                                  const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::Lobby>>("getLobby", token, lobbyId);
}

std::vector<Protobuf::Lobby> MatchmakingRemoteService::RequestLobbyList(
    Protobuf::LobbyDistanceFilter distance, const std::vector<Protobuf::LobbyFilter>& filters,
    const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::Lobby>>("requestLobbyList", token, distance, filters);
}

std::vector<Protobuf::Player> MatchmakingRemoteService::GetLobbyMembers(
    const std::string& lobbyId, const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::Player>>("getLobbyMembers", token, lobbyId);
}

std::optional<Protobuf::Player> MatchmakingRemoteService::GetLobbyOwner(
    const std::string& lobbyId, const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::Player>>("getLobbyOwner", token, lobbyId);
}

void MatchmakingRemoteService::SetLobbyName(const std::string& name, const CancellationToken& token) const {
    Invoke<void>("setLobbyName", token, name);
}

void MatchmakingRemoteService::SetLobbyType(Protobuf::LobbyType type, const CancellationToken& token) const {
    Invoke<void>("setLobbyType", token, type);
}

void MatchmakingRemoteService::SetLobbyJoinable(bool joinable, const CancellationToken& token) const {
    Invoke<void>("setLobbyJoinable", token, joinable);
}

void MatchmakingRemoteService::SetLobbyMaxMembers(std::int32_t maxMembers,
                                                  const CancellationToken& token) const {
    Invoke<void>("setLobbyMaxMembers", token, maxMembers);
}

void MatchmakingRemoteService::SetLobbyOwner(const std::string& playerId,
                                             const CancellationToken& token) const {
    Invoke<void>("setLobbyOwner", token, playerId);
}

void MatchmakingRemoteService::SetLobbyData(const Protobuf::PropertyMap& entries,
                                            const CancellationToken& token) const {
    Invoke<void>("setLobbyData", token, entries);
}

void MatchmakingRemoteService::DeleteLobbyData(const std::vector<std::string>& keys,
                                               const CancellationToken& token) const {
    Invoke<void>("deleteLobbyData", token, keys);
}

void MatchmakingRemoteService::SetLobbyRoomGame(const Protobuf::RoomGame& game,
                                                const CancellationToken& token) const {
    Invoke<void>("setLobbyRoomGame", token, game);
}

void MatchmakingRemoteService::SetLobbyGameServer(const std::string& server,
                                                  const CancellationToken& token) const {
    Invoke<void>("setLobbyGameServer", token, server);
}

void MatchmakingRemoteService::KickPlayerFromLobby(const std::string& playerId,
                                                   const CancellationToken& token) const {
    Invoke<void>("kickPlayerFromLobby", token, playerId);
}

void MatchmakingRemoteService::InvitePlayerToLobby(const std::string& playerId,
                                                   const CancellationToken& token) const {
    Invoke<void>("invitePlayerToLobby", token, playerId);
}

void MatchmakingRemoteService::RevokePlayerInvitationToLobby(const std::string& playerId,
                                                             const CancellationToken& token) const {
    Invoke<void>("revokePlayerInvitationToLobby", token, playerId);
}

std::vector<Protobuf::LobbyInvite> MatchmakingRemoteService::GetInvitesToLobby(
    const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::LobbyInvite>>("getInvitesToLobby", token);
}

void MatchmakingRemoteService::RefuseInvitationToLobby(const std::string& lobbyId,
                                                       const CancellationToken& token) const {
    Invoke<void>("refuseInvitationToLobby", token, lobbyId);
}

void MatchmakingRemoteService::SendLobbyChatMsg(const std::string& text,
                                                const CancellationToken& token) const {
    Invoke<void>("sendLobbyChatMsg", token, text);
}

std::optional<Protobuf::GameServerDetails> MatchmakingRemoteService::GetLobbyGameServer(
    const std::string& lobbyId, const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::GameServerDetails>>("getLobbyGameServer", token, lobbyId);
}

std::optional<Protobuf::RoomGame> MatchmakingRemoteService::GetLobbyRoomGame(
    const std::string& lobbyId, const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::RoomGame>>("getLobbyRoomGame", token, lobbyId);
}

std::optional<Protobuf::GameServerDetails> MatchmakingRemoteService::GetGameServerDetails(
    const std::string& server, const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::GameServerDetails>>("getGameServerDetails", token, server);
}

std::vector<Protobuf::Player> MatchmakingRemoteService::GetGameServerPlayers(
    const std::string& server, const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::Player>>("getGameServerPlayers", token, server);
}

std::vector<Protobuf::GameServer> MatchmakingRemoteService::RequestInternetServerList(
    const std::string& text, std::optional<std::uint8_t> number1, std::optional<std::uint8_t> number2,
    bool flag, const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::GameServer>>("requestInternetServerList", token, text, number1,
                                                     number2, flag);
}

}  // namespace Vornhelm::Brannic

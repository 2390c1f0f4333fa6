#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Lobbies, the invitations to them, and game servers.
class MatchmakingRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit MatchmakingRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    std::optional<Protobuf::Lobby> CreateLobby(const std::string& name, Protobuf::LobbyType type,
                                               std::int32_t maxMembers,
                                               const CancellationToken& token = {}) const;
    std::optional<Protobuf::Lobby> JoinLobby(const std::string& lobbyId,
                                             const CancellationToken& token = {}) const;
    void LeaveLobby(const CancellationToken& token = {}) const;
    std::optional<Protobuf::Lobby> GetLobby(const std::string& lobbyId,
                                            const CancellationToken& token = {}) const;
    std::vector<Protobuf::Lobby> RequestLobbyList(Protobuf::LobbyDistanceFilter distance,
                                                  const std::vector<Protobuf::LobbyFilter>& filters,
                                                  const CancellationToken& token = {}) const;
    std::vector<Protobuf::Player> GetLobbyMembers(const std::string& lobbyId,
                                                  const CancellationToken& token = {}) const;
    std::optional<Protobuf::Player> GetLobbyOwner(const std::string& lobbyId,
                                                  const CancellationToken& token = {}) const;

    // Settings of the local player's lobby.

    void SetLobbyName(const std::string& name, const CancellationToken& token = {}) const;
    void SetLobbyType(Protobuf::LobbyType type, const CancellationToken& token = {}) const;
    void SetLobbyJoinable(bool joinable, const CancellationToken& token = {}) const;
    void SetLobbyMaxMembers(std::int32_t maxMembers, const CancellationToken& token = {}) const;
    void SetLobbyOwner(const std::string& playerId, const CancellationToken& token = {}) const;
    void SetLobbyData(const Protobuf::PropertyMap& entries, const CancellationToken& token = {}) const;
    void DeleteLobbyData(const std::vector<std::string>& keys, const CancellationToken& token = {}) const;
    void SetLobbyRoomGame(const Protobuf::RoomGame& game, const CancellationToken& token = {}) const;
    void SetLobbyGameServer(const std::string& server, const CancellationToken& token = {}) const;

    // Members, invitations and the chat.

    void KickPlayerFromLobby(const std::string& playerId, const CancellationToken& token = {}) const;
    void InvitePlayerToLobby(const std::string& playerId, const CancellationToken& token = {}) const;
    void RevokePlayerInvitationToLobby(const std::string& playerId,
                                       const CancellationToken& token = {}) const;
    std::vector<Protobuf::LobbyInvite> GetInvitesToLobby(const CancellationToken& token = {}) const;
    void RefuseInvitationToLobby(const std::string& lobbyId, const CancellationToken& token = {}) const;
    void SendLobbyChatMsg(const std::string& text, const CancellationToken& token = {}) const;

    // Game servers and rooms.

    std::optional<Protobuf::GameServerDetails> GetLobbyGameServer(const std::string& lobbyId,
                                                                  const CancellationToken& token = {}) const;
    std::optional<Protobuf::RoomGame> GetLobbyRoomGame(const std::string& lobbyId,
                                                       const CancellationToken& token = {}) const;
    std::optional<Protobuf::GameServerDetails> GetGameServerDetails(
        const std::string& server, const CancellationToken& token = {}) const;
    std::vector<Protobuf::Player> GetGameServerPlayers(const std::string& server,
                                                       const CancellationToken& token = {}) const;
    std::vector<Protobuf::GameServer> RequestInternetServerList(const std::string& text,
                                                                std::optional<std::uint8_t> number1,
                                                                std::optional<std::uint8_t> number2,
                                                                bool flag,
                                                                const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic

#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcEventListener.h"

namespace Vornhelm::Brannic {

/// Events about the local player's lobby, and about invitations to other lobbies.
class MatchmakingRemoteEventListener : public RpcSupport::RpcEventListener {
  public:
    RpcSupport::RpcEventTable EventTable() override;

    virtual void OnLobbyDataChanged(const Protobuf::PropertyMap& changes) = 0;
    virtual void OnNewPlayerJoinedLobby(const Protobuf::RelatedPlayer& player) = 0;
    virtual void OnLobbyJoinableChanged(bool joinable) = 0;
    /// The room, like the game server below, is nullopt if the lobby no longer has one.
    virtual void OnLobbyRoomGameChanged(const std::optional<Protobuf::RoomGame>& game) = 0;
    virtual void OnLobbyChatMessage(const std::string& senderId, const std::string& message) = 0;
    virtual void OnNewPlayerInvitedToLobby(const std::string& inviterId,
                                           const Protobuf::RelatedPlayer& invitee) = 0;
    virtual void OnLobbyTypeChanged(Protobuf::LobbyType type) = 0;
    virtual void OnLobbyNameChanged(const std::string& name) = 0;
    virtual void OnLobbyOwnerChanged(const std::string& ownerId) = 0;
    virtual void OnPlayerKickedFromLobby(const std::string& kickerId, const std::string& kickedId) = 0;
    virtual void OnLobbyMaxMembersChanged(std::uint8_t maxMembers) = 0;
    virtual void OnReceivedInviteToLobby(const Protobuf::RelatedPlayer& inviter,
                                         const std::string& lobbyId) = 0;
    virtual void OnPlayerLeftLobby(const std::string& playerId) = 0;
    virtual void OnLobbyGameServerChanged(const std::optional<Protobuf::GameServer>& server) = 0;
    virtual void OnRevokeInviteToLobby(const std::string& revokerId, const std::string& playerId) = 0;
    virtual void OnRefuseInviteToLobby(const std::string& inviterId, const std::string& playerId) = 0;
};

}  // namespace Vornhelm::Brannic

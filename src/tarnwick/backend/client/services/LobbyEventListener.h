#pragma once

#include "tarnwick/backend/client/remote/MatchmakingRemoteEventListener.h"
#include "tarnwick/backend/client/services/LobbyClient.h"

namespace Vornhelm::Brannic {

/// Applies the server's events about lobbies to the lobby client, and raises the client's events. An event
/// that does not fit (there is no lobby, or the player is not in it) throws an error, which the connection
/// logs.
class LobbyEventListener : public MatchmakingRemoteEventListener {
  public:
    explicit LobbyEventListener(LobbyClient& client) : _client(client) {}

    void OnLobbyDataChanged(const Protobuf::PropertyMap& changes) override;
    void OnNewPlayerJoinedLobby(const Protobuf::RelatedPlayer& player) override;
    void OnLobbyJoinableChanged(bool joinable) override;
    void OnLobbyRoomGameChanged(const std::optional<Protobuf::RoomGame>& game) override;
    void OnLobbyChatMessage(const std::string& senderId, const std::string& message) override;
    void OnNewPlayerInvitedToLobby(const std::string& inviterId,
                                   const Protobuf::RelatedPlayer& invitee) override;
    void OnLobbyTypeChanged(Protobuf::LobbyType type) override;
    void OnLobbyNameChanged(const std::string& name) override;
    void OnLobbyOwnerChanged(const std::string& ownerId) override;
    void OnPlayerKickedFromLobby(const std::string& kickerId, const std::string& kickedId) override;
    void OnLobbyMaxMembersChanged(std::uint8_t maxMembers) override;
    void OnReceivedInviteToLobby(const Protobuf::RelatedPlayer& inviter, const std::string& lobbyId) override;
    void OnPlayerLeftLobby(const std::string& playerId) override;
    void OnLobbyGameServerChanged(const std::optional<Protobuf::GameServer>& server) override;
    void OnRevokeInviteToLobby(const std::string& revokerId, const std::string& playerId) override;
    void OnRefuseInviteToLobby(const std::string& inviterId, const std::string& playerId) override;

  private:
    using User = std::shared_ptr<BackendUser>;

    /// Runs the change with the client locked, and raises the event with the result.
    template <class Arguments, class Change>
    void Apply(const ServiceEvent<Arguments>& event, Change change);
    User ReadUser(const Protobuf::RelatedPlayer& message) const;

    LobbyClient& _client;
};

}  // namespace Vornhelm::Brannic

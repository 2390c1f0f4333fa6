#pragma once

#include <functional>
#include <mutex>

#include "tarnwick/backend/client/core/ServiceBase.h"
#include "tarnwick/backend/client/models/LobbyRecords.h"
#include "tarnwick/backend/client/remote/MatchmakingRemoteService.h"

namespace Vornhelm::Brannic {

class AvatarCache;

/// The lobby in which the local player gathers with friends before they play, and the invitations to lobbies.
///
/// What other players do arrives as events from the server, which LobbyEventListener applies to the data
/// here. Events wait while the local player enters or leaves a lobby.
class LobbyClient : public ServiceSingleton<LobbyClient> {
  public:
    using Lobby = std::shared_ptr<BackendLobby>;
    using Invites = std::vector<std::shared_ptr<const LobbyInvite>>;

    explicit LobbyClient(const std::shared_ptr<RpcSupport::RpcConnection>& connection);

    // The local player's lobby.

    bool IsInLobby() const { return _currentLobby.Get() != nullptr; }
    /// Throws NotInLobbyException if there is none.
    Lobby CurrentLobby() const;
    /// Waits while the player enters or leaves a lobby, which can take minutes if the server is slow. Never
    /// call this on the main thread.
    bool IsLobbyOwner() const;

    /// Like JoinLobby, fails with AlreadyInLobbyException if the player is in a lobby.
    Engine::Task<Lobby> CreateLobby(std::string name, LobbyType type, std::int32_t maxMembers);
    /// Uses up the invitations to that lobby.
    Engine::Task<Lobby> JoinLobby(std::string lobbyId);
    Engine::Task<> LeaveLobby();

    // Invitations.

    /// Those that the local player has received and not yet answered.
    Invites PendingInvites() const { return _pendingInvites.Get(); }
    /// Those that the local player has sent. Their `Sender` is the invited player.
    Invites SentInvites() const { return _sentInvites.Get(); }
    Engine::Task<> InvitePlayer(std::string playerId);
    /// The owner can revoke every invitation to the lobby, other members only their own. Otherwise, nothing
    /// happens.
    Engine::Task<> RevokeInvite(std::string playerId);
    /// Does nothing if there is no open invitation to that lobby.
    Engine::Task<> RefuseInvite(std::string lobbyId);

    // For the owner. For other members, these do nothing.

    Engine::Task<> KickPlayer(std::string playerId);
    Engine::Task<> SetLobbyOwner(std::string playerId);
    Engine::Task<> SetLobbyName(std::string name);
    Engine::Task<> SetLobbyType(LobbyType type);
    Engine::Task<> SetLobbyMaxMembers(std::int32_t maxMembers);
    Engine::Task<> SetLobbyJoinable(bool joinable);

    // For every member. The lobby's record changes when the server notifies everybody.

    Engine::Task<> SetLobbyData(const BackendLobby::DataMap& entries);
    Engine::Task<> DeleteLobbyData(std::vector<std::string> keys);
    Engine::Task<> SetLobbyGameRoom(GameRoomRecord room);
    Engine::Task<> SendLobbyChatMessage(std::string text);

    // Other lobbies.

    Engine::Task<Lobby> GetLobby(std::string lobbyId);
    Engine::Task<std::vector<std::shared_ptr<BackendPlayer>>> GetLobbyMembers(std::string lobbyId);
    Engine::Task<std::shared_ptr<BackendPlayer>> GetLobbyOwner(std::string lobbyId);
    Engine::Task<std::vector<Lobby>> RequestLobbyList(std::vector<LobbyFilter> filters);

    // Events about the members, the local player's entering and leaving, invitations, settings and the chat.

    ServiceEvent<LobbyMemberJoinedEventArgs> MemberJoined;
    ServiceEvent<LobbyPlayerInvitedEventArgs> PlayerInvited;
    ServiceEvent<LobbyMemberLeftEventArgs> MemberLeft;
    ServiceEvent<LobbyMemberKickedEventArgs> MemberKicked;
    ServiceEvent<LobbyInviteRefusedEventArgs> InviteRefused;
    ServiceEvent<LobbyInviteRevokedEventArgs> InviteRevoked;

    ServiceEvent<LobbyEnteredEventArgs> LobbyEntered;
    ServiceEvent<LobbyLeftEventArgs> LobbyLeft;

    ServiceAction PendingInvitesChanged;
    ServiceAction SentInvitesChanged;
    ServiceEvent<LobbyInviteEventArgs> InviteReceived;

    ServiceEvent<LobbyNameEventArgs> NameChanged;
    ServiceEvent<LobbyJoinableEventArgs> JoinableChanged;
    ServiceEvent<LobbyTypeEventArgs> TypeChanged;
    ServiceEvent<LobbyOwnerEventArgs> OwnerChanged;
    ServiceEvent<LobbyMaxMembersEventArgs> MaxMembersChanged;
    ServiceEvent<LobbyDataEventArgs> DataChanged;
    ServiceEvent<LobbyGameServerEventArgs> GameServerChanged;
    ServiceEvent<GameRoomEventArgs> GameRoomChanged;

    ServiceEvent<LobbyChatMessageEventArgs> ChatMessageReceived;

    void Load() override;
    void Reset() override;

  private:
    friend class LobbyEventListener;

    /// Guards the lobby and the invitations as a whole. Events may be raised while it is held, so their
    /// handlers must not wait for tasks of this service.
    static std::recursive_mutex& Lock();

    template <class Call>
    Engine::Task<Lobby> Enter(std::string lobbyId, Call call);
    template <class Call>
    Engine::Task<> RunAsOwner(Call call);
    Lobby ReadLobby(const std::optional<Protobuf::Lobby>& message) const;

    /// Returns whether there were any.
    static bool RemoveInvitesTo(Guarded<Invites>& invites, const std::string& lobbyId);
    static bool RemoveInvitesOf(Guarded<Invites>& invites, const std::string& playerId);

    const MatchmakingRemoteService _remote;
    const std::shared_ptr<AvatarCache> _avatars;
    Guarded<Lobby> _currentLobby;
    Guarded<Invites> _pendingInvites, _sentInvites;
};

}  // namespace Vornhelm::Brannic

#pragma once

#include "tarnwick/backend/client/core/BrannicClientException.h"
#include "tarnwick/backend/client/models/BackendLobby.h"

/// Small records about lobbies. They never change after they are created.
namespace Vornhelm::Brannic {

struct LobbyInvite {
    /// Throws if the ID is empty or the sender is missing.
    LobbyInvite(std::string lobbyId, std::shared_ptr<BackendUser> sender, std::int64_t time);

    std::string LobbyId;
    /// The player who invites; in the invitations that the local player has sent, the invited player.
    std::shared_ptr<BackendUser> Sender;
    std::int64_t Time;  // ms since 1970
};

struct LobbyChatMessage {
    std::string SenderId;
    std::string Text;
    std::int64_t Time = 0;  // of its arrival: local time in ms since the year 1; 0 if unknown
};

/// How a lobby's value is compared with that of a filter.
enum class Comparison : std::int32_t {
    EqualToOrLessThan,
    LessThan,
    Equal,
    GreaterThan,
    EqualToOrGreaterThan,
    NotEqual
};
ENUM_NAMES(Comparison, EqualToOrLessThan, LessThan, Equal, GreaterThan, EqualToOrGreaterThan, NotEqual)

/// One condition of a search for lobbies. All three values are sent; the server decides which one counts.
struct LobbyFilter {
    std::string Key;
    std::int32_t IntValue = 0;
    float FloatValue = 0;
    std::string StringValue;
    Brannic::Comparison Comparison = Comparison::EqualToOrLessThan;
};

/// Thrown when a lobby is to be created or joined while the local player is in one.
class AlreadyInLobbyException : public Engine::ErrorKind<AlreadyInLobbyException, BrannicClientException> {
  public:
    AlreadyInLobbyException() : ErrorKind("the player is already in a lobby") {}
};
/// Thrown when something needs the local player's lobby, and there is none.
class NotInLobbyException : public Engine::ErrorKind<NotInLobbyException, BrannicClientException> {
  public:
    NotInLobbyException() : ErrorKind("the player is in no lobby") {}
};

// The arguments of the lobby client's events.

struct LobbyMemberJoinedEventArgs {
    std::shared_ptr<BackendUser> Member;
    bool operator==(const LobbyMemberJoinedEventArgs& other) const { return *Member == *other.Member; }
};
struct LobbyPlayerInvitedEventArgs {
    std::shared_ptr<BackendUser> Inviter;
    std::shared_ptr<BackendUser> Invitee;
    bool operator==(const LobbyPlayerInvitedEventArgs& other) const { return *Invitee == *other.Invitee; }
};
struct LobbyMemberLeftEventArgs {
    std::shared_ptr<BackendUser> Member;
};
struct LobbyMemberKickedEventArgs {
    std::shared_ptr<BackendUser> Kicker;
    std::shared_ptr<BackendUser> Member;
};
struct LobbyInviteRefusedEventArgs {
    std::shared_ptr<BackendUser> Inviter;
    std::shared_ptr<BackendUser> Invitee;
};
struct LobbyInviteRevokedEventArgs {
    std::shared_ptr<BackendUser> Revoker;
    std::shared_ptr<BackendUser> Invitee;
};
struct LobbyEnteredEventArgs {
    std::shared_ptr<BackendLobby> Lobby;
};
struct LobbyLeftEventArgs {
    std::shared_ptr<BackendLobby> Lobby;  // null if there was none
};
struct LobbyInviteEventArgs {
    std::shared_ptr<const LobbyInvite> Invite;
};
struct LobbyNameEventArgs {
    std::string Name;
};
struct LobbyJoinableEventArgs {
    bool Joinable;
};
struct LobbyTypeEventArgs {
    LobbyType Type;
};
struct LobbyOwnerEventArgs {
    std::shared_ptr<BackendUser> Owner;
};
struct LobbyMaxMembersEventArgs {
    std::int32_t MaxMembers;
};
struct LobbyDataEventArgs {
    BackendLobby::DataMap Data;  // the changed entries; an empty value means that the key was removed
};
struct LobbyGameServerEventArgs {
    std::shared_ptr<const GameServerRecord> GameServer;
};
struct GameRoomEventArgs {
    std::shared_ptr<const GameRoomRecord> GameRoom;
};
struct LobbyChatMessageEventArgs {
    LobbyChatMessage Message;
};

}  // namespace Vornhelm::Brannic

#pragma once

#include <memory>
#include <optional>
#include <string>

#include "tarnwick/backend/client/models/BackendUser.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Main::Friends {

using UserRef = std::shared_ptr<Brannic::BackendUser>;

/// What the player can do with another player.
enum class FriendActionKind : std::int32_t {
    AddFriend,  // sends a friend request, or accepts one
    RemoveFriend,
    RevokeFriend,  // withdraws the player's own request
    IgnoreFriend,  // declines the other player's request
    BlockFriend,
    UnblockFriend,
    InviteFriendToLobby,
    JoinGameOrLobby,
    KickLobbyMember,
    RevokeLobbyInvite,
    SendMessage
};
ENUM_NAMES(FriendActionKind, AddFriend, RemoveFriend, RevokeFriend, IgnoreFriend, BlockFriend, UnblockFriend,
           InviteFriendToLobby, JoinGameOrLobby, KickLobbyMember, RevokeLobbyInvite, SendMessage)

/// An action of one of these kinds. `FriendActions` has them all.
class FriendAction {
  public:
    virtual ~FriendAction() = default;
    virtual FriendActionKind Kind() const = 0;
    /// Returns the title in the current language.
    virtual std::optional<std::string> Title() const = 0;
    /// Whether the action is currently offered for that player.
    virtual bool CanExecute(const UserRef& user) const = 0;
    /// Asks the player for confirmation where necessary, and reports failures. Ends when the action is done.
    virtual Task<> Execute(UserRef user) const = 0;
};

/// Is notified when an action is done, to show what has changed.
class FriendActionListener {
  public:
    virtual ~FriendActionListener() = default;
    virtual void OnActionExecuted(FriendActionKind kind, const UserRef& user) = 0;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends

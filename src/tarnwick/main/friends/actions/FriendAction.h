#pragma once

#include <memory>
#include <optional>
#include <string>

#include "tarnwick/backend/client/models/BackendUser.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Main::Friends {

using UserRef = std::shared_ptr<Brannic::BackendUser>;

/// What the player can do with another one.
enum class FriendActionKind : std::int32_t {
    AddFriend,  // asks for friendship, or accepts
    RemoveFriend,
    RevokeFriend,  // takes back the own request
    IgnoreFriend,  // turns down the other one's request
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

/// One of these things. `FriendActions` has them all.
class FriendAction {
  public:
    virtual ~FriendAction() = default;
    virtual FriendActionKind Kind() const = 0;
    /// In the language of the moment.
    virtual std::optional<std::string> Title() const = 0;
    /// Whether it is offered for that player now.
    virtual bool CanExecute(const UserRef& user) const = 0;
    /// Ends when it is done. It asks and tells the player whatever there is to ask and tell.
    virtual Task<> Execute(UserRef user) const = 0;
};

/// Wants to know when an action has ended, to show what has changed.
class FriendActionListener {
  public:
    virtual ~FriendActionListener() = default;
    virtual void OnActionExecuted(FriendActionKind kind, const UserRef& user) = 0;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends

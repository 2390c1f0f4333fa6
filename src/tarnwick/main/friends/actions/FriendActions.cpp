#include "tarnwick/main/friends/actions/FriendActions.h"

#include "tarnwick/main/friends/actions/LobbyActions.h"
#include "tarnwick/main/friends/actions/RelationshipActions.h"
#include "tarnwick/main/friends/actions/SendMessageAction.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FriendActions::Actions& FriendActions::All() {
    static Actions& all =
        Actions::Make<AddFriendAction, RemoveFriendAction, BlockFriendAction, UnblockFriendAction,
                      RevokeFriendAction, IgnoreFriendAction, SendMessageAction, InviteFriendToLobbyAction,
                      KickLobbyMemberAction, RevokeLobbyInviteAction, JoinGameOrLobbyAction>();
    return all;
}

const std::vector<FriendActionKind>& FriendActions::Kinds() {
    static const auto& kinds = *new std::vector(EnumValues<FriendActionKind>());
    return kinds;
}

void FriendActions::Execute(FriendActionKind kind, const UserRef& user,
                            const Ref<FriendActionListener>& listener) {
    Detach(ExecuteAsync(kind, user, listener));
}

Task<> FriendActions::ExecuteAsync(FriendActionKind kind, UserRef user, Ref<FriendActionListener> listener) {
    co_await Get(kind).Execute(user);
    if (listener) listener->OnActionExecuted(kind, user);  // its screen may be gone by now
}

}  // namespace Vornhelm::Tarnwick::Main::Friends

#include "tarnwick/main/friends/actions/FriendActions.h"

#include "tarnwick/core/Log.h"
#include "tarnwick/main/friends/actions/LobbyActions.h"
#include "tarnwick/main/friends/actions/RelationshipActions.h"
#include "tarnwick/main/friends/actions/SendMessageAction.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FriendActions::Actions& FriendActions::All() {
    static Actions& all = *[] {
        auto* const actions = new Actions;  // lives as long as the process
        AddTo(*actions, std::make_unique<AddFriendAction>());
        AddTo(*actions, std::make_unique<RemoveFriendAction>());
        AddTo(*actions, std::make_unique<BlockFriendAction>());
        AddTo(*actions, std::make_unique<UnblockFriendAction>());
        AddTo(*actions, std::make_unique<RevokeFriendAction>());
        AddTo(*actions, std::make_unique<IgnoreFriendAction>());
        AddTo(*actions, std::make_unique<SendMessageAction>());
        AddTo(*actions, std::make_unique<InviteFriendToLobbyAction>());
        AddTo(*actions, std::make_unique<KickLobbyMemberAction>());
        AddTo(*actions, std::make_unique<RevokeLobbyInviteAction>());
        AddTo(*actions, std::make_unique<JoinGameOrLobbyAction>());
        return actions;
    }();
    return all;
}

void FriendActions::Register(std::unique_ptr<const FriendAction> action) {
    AddTo(All(), std::move(action));
}

void FriendActions::AddTo(Actions& actions, std::unique_ptr<const FriendAction> action) {
    if (action->Title().value_or("").empty()) {
        Log::Of<FriendActions>().Error(Format("the action {0} has no title", action->Kind()));
        return;
    }
    actions.push_back(std::move(action));
}

const FriendAction& FriendActions::Get(FriendActionKind kind) {
    for (const auto& action : All()) {
        if (action->Kind() == kind) return *action;
    }
    throw InvalidOperationError(Format("there is no action {0}", kind));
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
    if (listener) listener->OnActionExecuted(kind, user);  // its screen may have gone meanwhile
}

}  // namespace Vornhelm::Tarnwick::Main::Friends

#pragma once

#include <vector>

#include "tarnwick/main/friends/actions/FriendAction.h"
#include "tarnwick/ui/ActionList.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// All actions on other players: one of each kind, created on first use.
class FriendActions {
  public:
    /// Throws InvalidOperationError if the action was rejected because it had no title.
    static const FriendAction& Get(FriendActionKind kind) { return All().Get(kind); }
    static bool CanExecute(FriendActionKind kind, const UserRef& user) { return Get(kind).CanExecute(user); }
    /// Returns at once. The listener, if there is one, is notified when the action is over, even if the
    /// player has cancelled it or was told that it has failed.
    static void Execute(FriendActionKind kind, const UserRef& user,
                        const Ref<FriendActionListener>& listener);

    /// Returns all kinds, in the enumeration's order.
    static const std::vector<FriendActionKind>& Kinds();

    /// Adds an action. One without a title is rejected, and logged.
    static void Register(std::unique_ptr<const FriendAction> action) { All().Add(std::move(action)); }

  private:
    using Actions = ActionList<FriendAction>;
    static Actions& All();
    static Task<> ExecuteAsync(FriendActionKind kind, UserRef user, Ref<FriendActionListener> listener);
};

}  // namespace Vornhelm::Tarnwick::Main::Friends

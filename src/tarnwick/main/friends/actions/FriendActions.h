#pragma once

#include <vector>

#include "tarnwick/main/friends/actions/FriendAction.h"
#include "tarnwick/ui/ActionList.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// All that the player can do with another one: one action for each kind, made at first use.
class FriendActions {
  public:
    /// InvalidOperationError when there is none, for it had no title.
    static const FriendAction& Get(FriendActionKind kind) { return All().Get(kind); }
    static bool CanExecute(FriendActionKind kind, const UserRef& user) { return Get(kind).CanExecute(user); }
    /// Returns at once. The listener, if there is one, is told when the action has ended without an error.
    static void Execute(FriendActionKind kind, const UserRef& user,
                        const Ref<FriendActionListener>& listener);

    /// Every kind there is, in their order.
    static const std::vector<FriendActionKind>& Kinds();

    /// An action without a title is refused and logged.
    static void Register(std::unique_ptr<const FriendAction> action) { All().Add(std::move(action)); }

  private:
    using Actions = ActionList<FriendAction>;
    static Actions& All();
    static Task<> ExecuteAsync(FriendActionKind kind, UserRef user, Ref<FriendActionListener> listener);
};

}  // namespace Vornhelm::Tarnwick::Main::Friends

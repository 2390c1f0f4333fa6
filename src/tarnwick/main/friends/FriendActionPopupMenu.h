#pragma once

#include "tarnwick/main/friends/actions/FriendActions.h"
#include "tarnwick/ui/ActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// A menu of the actions that are possible with a player, out of those that its screen offers.
class FriendActionPopupMenu : public ActionPopupMenu<FriendActions, FriendActionKind> {
    using Base = ActionPopupMenu<FriendActions, FriendActionKind>;
    REFLECTED(FriendActionPopupMenu, Base)

  public:
    /// Shows the menu at a position on the screen, in pixels. It closes at once if no action is possible.
    void ShowFor(const UserRef& user, Vector2 position);
    /// Sets who is notified when an action is done, or null for nobody.
    void SetListener(const Ref<FriendActionListener>& listener) { _listener = listener; }

  protected:
    void OnItemSelected(FriendActionKind kind) override { FriendActions::Execute(kind, _user, _listener); }

  private:
    UserRef _user;
    Ref<FriendActionListener> _listener;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends

#pragma once

#include "tarnwick/main/friends/actions/FriendActions.h"
#include "tarnwick/ui/ActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// Lists what can be done with a player, out of the actions that its screen has chosen.
class FriendActionPopupMenu : public ActionPopupMenu<FriendActions, FriendActionKind> {
    using Base = ActionPopupMenu<FriendActions, FriendActionKind>;
    REFLECTED(FriendActionPopupMenu, Base)

  public:
    /// At a place on the screen, in pixels. It closes at once when nothing can be done with that player.
    void ShowFor(const UserRef& user, Vector2 position);
    /// Who is told when an action is done; may be empty.
    void SetListener(const Ref<FriendActionListener>& listener) { _listener = listener; }

  protected:
    void OnItemSelected(FriendActionKind kind) override { FriendActions::Execute(kind, _user, _listener); }

  private:
    UserRef _user;
    Ref<FriendActionListener> _listener;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends

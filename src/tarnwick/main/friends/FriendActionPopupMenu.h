#pragma once

#include "tarnwick/main/friends/actions/FriendActions.h"
#include "tarnwick/ui/PopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// Lists what can be done with a player, out of the actions that its screen has chosen.
class FriendActionPopupMenu : public PopupMenu {
    REFLECTED(FriendActionPopupMenu, PopupMenu)

  public:
    /// At a place on the screen, in pixels. It closes at once when nothing can be done with that player.
    void ShowFor(const UserRef& user, Vector2 position);
    /// Who is told when an action is done; may be empty.
    void SetListener(const Ref<FriendActionListener>& listener) { _listener = listener; }

  protected:
    void WhenCreated() override;

  private:
    void OnItemSelected(const PopupMenuItemRef& item);

    std::vector<FriendActionKind> _ids;

    OrderedMap<PopupMenuItemRef, FriendActionKind> _actions;
    UserRef _user;
    Ref<FriendActionListener> _listener;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends

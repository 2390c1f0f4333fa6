#include "tarnwick/main/friends/FriendActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FIELDS(FriendActionPopupMenu)

void FriendActionPopupMenu::ShowFor(const UserRef& user, Vector2 position) {
    if (!user) throw ArgumentNullError("the menu of actions has no player");
    _user = user;
    ShowActions(position, true, [&](FriendActionKind kind) { return FriendActions::CanExecute(kind, user); });
}

}  // namespace Vornhelm::Tarnwick::Main::Friends

#include "tarnwick/main/friends/FriendActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FIELDS(FriendActionPopupMenu, _ids)

void FriendActionPopupMenu::WhenCreated() {
    PopupMenu::WhenCreated();
    for (const FriendActionKind kind : _ids) {
        const auto item = std::make_shared<PopupMenuItem>(FriendActions::Get(kind).Title());
        AddItem(item);
        _actions.Set(item, kind);
    }
    SetItemSelectedHandler(Action<const PopupMenuItemRef&>(this, &FriendActionPopupMenu::OnItemSelected));
}

void FriendActionPopupMenu::ShowFor(const UserRef& user, Vector2 position) {
    if (!user) throw ArgumentNullError("a menu of actions needs a player");
    _user = user;
    Show();  // makes the items when it is the first time
    bool isEmpty = true;
    for (const auto& [item, kind] : _actions) {
        const bool isOffered = FriendActions::CanExecute(kind, user);
        SetItemVisible(item, isOffered);
        isEmpty &= !isOffered;
    }
    ShowAt(position, true);
    if (isEmpty) Hide();
}

void FriendActionPopupMenu::OnItemSelected(const PopupMenuItemRef& item) {
    FriendActions::Execute(_actions.At(item), _user, _listener);
}

}  // namespace Vornhelm::Tarnwick::Main::Friends

#include "tarnwick/main/NotificationView.h"

#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main {

namespace {
constexpr float SecondsShown = 4;
}

FIELDS(NotificationView, _avatarImage, _nameText, _actionText, _actionButton, _closeButton,
       _lobbyAndFriendshipColor, _newMessageColor)

void NotificationView::WhenCreated() {
    _avatar.SetImage(_avatarImage);
    _actionButton->Clicked().Add(this, &NotificationView::OnActionClicked);
    _closeButton->Clicked().Add(Action<>(this, [this] { Hide(); }));
}

void NotificationView::ShowMessage(const UserRef& player, const std::string& text) {
    Show();
    ShowPlayerNotification(player);
    _actionText->SetColor(_newMessageColor);
    _actionText->SetText(text);
}

void NotificationView::ShowFriendRequest(const UserRef& player) {
    Show();
    ShowPlayerNotification(player);
    _actionText->SetColor(_lobbyAndFriendshipColor);
    _actionText->SetText(LocalizationTerms::Notifications::Text2().value_or(""));
}

void NotificationView::Show() {
    Hide();
    View::Show();
    GetTransform()->SetAsLastSibling();
    // Only the latest call's timer may hide the banner: an earlier one would hide it too soon.
    CallLater(SecondsShown, [this, showing = ++_showings] {
        if (showing == _showings) Hide();
    });
}

void NotificationView::ShowPlayerNotification(const UserRef& player) {
    _nameText->SetText(player->Name());
    _avatar.Show(*player);
}

void NotificationView::OnActionClicked() {
    Hide();
    if (_clickAction) _clickAction();
}

}  // namespace Vornhelm::Tarnwick::Main

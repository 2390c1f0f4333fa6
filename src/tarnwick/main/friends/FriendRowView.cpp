#include "tarnwick/main/friends/FriendRowView.h"

#include "engine/runtime/Journal.h"
#include "tarnwick/main/friends/FriendStatusText.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FIELDS(FriendRowView, _uidText, _nameText, _statusText, _avatarImage, _avatarStatusImage, _backgroundImage,
       _selectedColor, _unselectedColor, _inGameColor, _offlineColor, _primaryAction, _ignoreAction)

void FriendRowView::WhenCreated() {
    SetSelected(false);
    _avatar.SetImage(_avatarImage);
}

void FriendRowView::Bind(const UserRef& user) {
    if (Journal::IsEnabled()) Journal::Info(Format("{0}: {1}", user->Relationship(), user->Name()));
    _uidText->SetText("ID " + user->Uid());
    _nameText->SetText(user->Name());
    _statusText->SetText(FriendStatusText::Describe(*user));
    const bool isOnline = user->GetOnlineStatus() == Brannic::OnlineStatus::StateOnline;
    const Color& color = isOnline ? _inGameColor : _offlineColor;
    _statusText->SetColor(color);
    _avatarStatusImage->SetColor(color);
    for (const Ref<FriendActionButton>& button : {_primaryAction, _ignoreAction}) {
        if (button) button->SetUser(user);
    }
    _avatar.Show(*user);
}

void FriendRowView::SetSelected(bool isSelected) {
    _backgroundImage->SetColor(isSelected ? _selectedColor : _unselectedColor);
}

void FriendRowView::SetActionListener(const Ref<FriendActionListener>& listener) {
    for (const Ref<FriendActionButton>& button : {_primaryAction, _ignoreAction}) {
        if (button) button->SetListener(listener);
    }
}

}  // namespace Vornhelm::Tarnwick::Main::Friends

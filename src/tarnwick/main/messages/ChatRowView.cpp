#include "tarnwick/main/messages/ChatRowView.h"

#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/ui/TimeFormat.h"

namespace Vornhelm::Tarnwick::Main::Messages {

FIELDS(ChatRowView, _nameText, _lastMessageText, _dateTimeText, _unreadMessageCount, _avatarImage,
       _avatarStatusImage, _backgroundImage, _oldMessageColor, _inviteMessageColor, _newMessageColor,
       _selectedColor, _unselectedColor, _inGameColor, _offlineColor)

void ChatRowView::WhenCreated() {
    SetSelected(false);
    _avatar.SetImage(_avatarImage);
}

void ChatRowView::Bind(const ChatMessageItem& item) {
    const Brannic::BackendUser& partner = *item.User();
    _nameText->SetText(partner.Name());
    const bool isOnline = partner.GetOnlineStatus() == Brannic::OnlineStatus::StateOnline;
    _avatarStatusImage->SetColor(isOnline ? _inGameColor : _offlineColor);

    const int count = item.UnreadCount() + (item.HasInvite() ? 1 : 0);
    _unreadMessageCount->GetTransform()->Parent()->GetObject()->SetActive(count > 0);
    _unreadMessageCount->SetText(count > 0 ? Engine::ToText(count) : "");
    _lastMessageText->SetText(item.HasInvite() ? LocalizationTerms::Notifications::Text1().value_or("")
                                               : item.LastText());
    _lastMessageText->SetColor(item.HasInvite() ? _inviteMessageColor
                               : count > 0      ? _newMessageColor
                                                : _oldMessageColor);
    // A chat without messages has no time.
    _dateTimeText->SetText(item.Time() > 0 ? DateFormat::MessageTime(item.Time()) : "");
    _avatar.Show(partner);
}

void ChatRowView::SetSelected(bool isSelected) {
    _backgroundImage->SetColor(isSelected ? _selectedColor : _unselectedColor);
}

}  // namespace Vornhelm::Tarnwick::Main::Messages

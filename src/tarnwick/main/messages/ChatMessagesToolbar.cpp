#include "tarnwick/main/messages/ChatMessagesToolbar.h"

#include "tarnwick/main/friends/FriendStatusText.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Main::Messages {

FIELDS(ChatMessagesToolbar, _avatarImage, _nameAndStateTemplate, _friendActionPopupMenu)

void ChatMessagesToolbar::WhenCreated() {
    _avatar.SetImage(_avatarImage);
    _nameAndStateFormat = _nameAndStateTemplate->Text();
}

void ChatMessagesToolbar::SetConversation(const Brannic::Conversation& conversation) {
    Show();
    _partner = conversation.User();
    // More is known about friends, but a conversation does not say whether its partner is one.
    const Friends::UserRef known = Skerrow::Instance()->FindFriend(_partner->Id());
    const Friends::UserRef player = known ? known : _partner;
    const bool isOnline = player->GetOnlineStatus() == Brannic::OnlineStatus::StateOnline;
    const std::string state = FriendStatusText::Describe(*player);
    _nameAndStateTemplate->SetText(Format(_nameAndStateFormat, LiteralText(_partner->Name()),
                                          isOnline ? state : "", isOnline ? "" : state));
    _avatar.Show(*_partner);
}

void ChatMessagesToolbar::Hide() {
    View::Hide();
    _partner = nullptr;
    _friendActionPopupMenu->Hide();
}

void ChatMessagesToolbar::SetActionListener(const Ref<Friends::FriendActionListener>& listener) {
    _friendActionPopupMenu->SetListener(listener);
}

void ChatMessagesToolbar::OnPointerClick(const PointerEvent& event) {
    if (_partner) _friendActionPopupMenu->ShowFor(_partner, event.position);
}

}  // namespace Vornhelm::Tarnwick::Main::Messages

#pragma once

#include "engine/canvas/Label.h"
#include "tarnwick/main/AvatarPicture.h"
#include "tarnwick/main/messages/ChatMessageItem.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Messages {

/// A conversation in the list: the partner, the last message and its time, and the number of unread ones.
class ChatRowView : public View {
    REFLECTED(ChatRowView, View)

  public:
    void Bind(const ChatMessageItem& item);
    void SetSelected(bool isSelected);

  protected:
    void WhenCreated() override;

  private:
    Ref<Label> _nameText, _lastMessageText, _dateTimeText;
    Ref<Label> _unreadMessageCount;  // its parent is the badge
    Ref<RawImage> _avatarImage;
    Ref<Image> _avatarStatusImage, _backgroundImage;
    Color _oldMessageColor, _inviteMessageColor, _newMessageColor;
    Color _selectedColor, _unselectedColor;
    Color _inGameColor, _offlineColor;  // for the status

    AvatarPicture _avatar;
};

}  // namespace Vornhelm::Tarnwick::Main::Messages

#pragma once

#include "engine/canvas/Label.h"
#include "engine/canvas/PointerEvent.h"
#include "tarnwick/backend/client/models/ChatRecords.h"
#include "tarnwick/main/AvatarPicture.h"
#include "tarnwick/main/friends/FriendActionPopupMenu.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Messages {

/// Stands above a chat and says with whom it is. A tap opens what can be done with that player.
class ChatMessagesToolbar : public View, public PointerClickListener {
    REFLECTED(ChatMessagesToolbar, View)

  public:
    void SetConversation(const Brannic::Conversation& conversation);
    void Hide() override;
    /// Who is told when an action of the menu is done; may be empty.
    void SetActionListener(const Ref<Friends::FriendActionListener>& listener);

    void OnPointerClick(const PointerEvent& event) override;

  protected:
    void WhenCreated() override;

  private:
    Ref<RawImage> _avatarImage;
    /// Its text is the format for the name, the state of who is online, and any other state.
    Ref<Label> _nameAndStateTemplate;
    Ref<Friends::FriendActionPopupMenu> _friendActionPopupMenu;

    AvatarPicture _avatar;
    std::string _nameAndStateFormat;
    Friends::UserRef _partner;
};

}  // namespace Vornhelm::Tarnwick::Main::Messages

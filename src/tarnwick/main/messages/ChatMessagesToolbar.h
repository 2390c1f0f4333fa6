#pragma once

#include "engine/canvas/Label.h"
#include "engine/canvas/PointerEvent.h"
#include "tarnwick/backend/client/models/ChatRecords.h"
#include "tarnwick/main/AvatarPicture.h"
#include "tarnwick/main/friends/FriendActionPopupMenu.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Messages {

/// The bar above a chat, with the partner's name and status. A tap opens a menu of actions on that player.
class ChatMessagesToolbar : public View, public PointerClickListener {
    REFLECTED(ChatMessagesToolbar, View)

  public:
    void SetConversation(const Brannic::Conversation& conversation);
    void Hide() override;
    /// Sets the listener that is notified when one of the menu's actions is done, or null for none.
    void SetActionListener(const Ref<Friends::FriendActionListener>& listener);

    void OnPointerClick(const PointerEvent& event) override;

  protected:
    void WhenCreated() override;

  private:
    Ref<RawImage> _avatarImage;
    /// Its text in the scene file is the format for the name {0} and the status: {1} if the player is online,
    /// otherwise {2}.
    Ref<Label> _nameAndStateTemplate;
    Ref<Friends::FriendActionPopupMenu> _friendActionPopupMenu;

    AvatarPicture _avatar;
    std::string _nameAndStateFormat;
    Friends::UserRef _partner;
};

}  // namespace Vornhelm::Tarnwick::Main::Messages

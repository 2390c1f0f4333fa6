#pragma once

#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Messages {

/// The player's conversations. They open over the tab that he is on.
class MessagesController : public TabController<MessagesController> {
    REFLECTED(MessagesController, TabController<MessagesController>)

  public:
    /// Opens the chat with that player.
    void OpenChatWith(const Skerrow::UserRef& user);

    void Init() override;
    bool IsOverlay() const override { return true; }
    int BadgeCount() const override { return Skerrow::Instance()->GetUnreadMessageCount(); }

  protected:
    void OnOpen() override {}
    void OnClose() override;

  private:
    Ref<CloseButton> _closeButton;

    Skerrow::UserRef _pendingPartner;
};

}  // namespace Vornhelm::Tarnwick::Main::Messages

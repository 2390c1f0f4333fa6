#pragma once

#include "tarnwick/service/ServiceScreens.h"

namespace Vornhelm::Tarnwick::Game {

/// Lets friends reach the player during a match: the menu's messages open from the pause screen, and the
/// pause button says how many are unread. In the menu's place it takes what the service pushes.
class MessagesSupport : public Component, public ServiceMenu {
    REFLECTED(MessagesSupport, Component)

  public:
    /// The pause button counts messages.
    void ShowMessageNotification(const Brannic::ChatMessageEventArgs& message) override {}
    /// It waits in the menu.
    void ShowFriendRequestNotification(const std::shared_ptr<Brannic::BackendUser>& user) override {}
    /// A line of the match tells of it. It can be answered in the chat with who invites, now or in the menu.
    void ShowLobbyInvite(const std::shared_ptr<const Brannic::LobbyInvite>& invite) override;

  protected:
    /// The match's controller must be there.
    void WhenCreated() override;

  private:
    Routine SetupRoutine();
    void ConnectViews();
};

}  // namespace Vornhelm::Tarnwick::Game

#pragma once

#include "tarnwick/service/ServiceScreens.h"

namespace Vornhelm::Tarnwick::Game {

/// The player's connection to friends during a match: the menu's messages open from the pause screen, and the
/// pause button shows how many are unread. Handles the service's pushes in place of the menu.
class MessagesSupport : public Component, public ServiceMenu {
    REFLECTED(MessagesSupport, Component)

  public:
    /// Does nothing: the pause button counts messages.
    void ShowMessageNotification(const Brannic::ChatMessageEventArgs& message) override {}
    /// Does nothing: the request waits in the menu.
    void ShowFriendRequestNotification(const std::shared_ptr<Brannic::BackendUser>& user) override {}
    /// Adds a line to the match's log. The player can answer in the chat with the sender, now or in the menu.
    void ShowLobbyInvite(const std::shared_ptr<const Brannic::LobbyInvite>& invite) override;

  protected:
    /// The match's controller must already exist.
    void WhenCreated() override;

  private:
    Routine SetupRoutine();
    void ConnectViews();
};

}  // namespace Vornhelm::Tarnwick::Game

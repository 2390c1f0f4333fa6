#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

/// The chat beside the results of a match. Scene files call it Chat::ChatMessagesView, as the menu has one
/// too.
class ChatMessagesView : public View {
    REFLECTED(ChatMessagesView, View)

  public:
    /// The channel of all players; otherwise that of the player's team. Set before it is shown.
    bool AllChat() const { return _allChat; }
    void SetAllChat(bool allChat) { _allChat = allChat; }

    void Show() override;
    void Hide() override;
    void Refresh();
    /// What went wrong, in a line among the messages.
    void AddError(const std::string& text);

  private:
    bool _allChat = true;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat

#pragma once

#include "tarnwick/game/ui/chat/ChatText.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

class ChatView;

/// The chat next to the results of a match. Scene files call it Chat::ChatMessagesView, because the menu has
/// a view with the same name.
class ChatMessagesView : public View {
    REFLECTED(ChatMessagesView, View)

  public:
    /// Whether this is the channel of all players, and not that of the player's team. Set it before the view
    /// is shown.
    bool AllChat() const { return _chat.IsForAll(); }
    void SetAllChat(bool allChat) { _chat.SetForAll(allChat); }

    void Show() override;
    void Hide() override;
    void Refresh() { _chat.Refresh(); }
    /// Replaces the chat of the running match.
    void TakeOver(ChatView& other);
    // Add information or an error from the game as a line among the messages.
    void AddNotice(const std::string& text);
    void AddError(const std::string& text);

  protected:
    void WhenCreated() override;

  private:
    Ref<Label> _contentText;
    Ref<TextInput> _field;
    Color _ctColor, _trColor, _textColor, _errorColor;

    ChatText _chat;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat

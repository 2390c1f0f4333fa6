#pragma once

#include "tarnwick/game/ui/chat/ChatText.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

class ChatView;

/// The chat beside the results of a match. Scene files call it Chat::ChatMessagesView, as the menu has one
/// too.
class ChatMessagesView : public View {
    REFLECTED(ChatMessagesView, View)

  public:
    /// The channel of all players; otherwise that of the player's team. Set before it is shown.
    bool AllChat() const { return _chat.IsForAll(); }
    void SetAllChat(bool allChat) { _chat.SetForAll(allChat); }

    void Show() override;
    void Hide() override;
    void Refresh() { _chat.Refresh(); }
    /// Takes the place of the chat of the running match.
    void TakeOver(ChatView& other);
    // What the game has to say, and what went wrong, in a line among the messages.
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

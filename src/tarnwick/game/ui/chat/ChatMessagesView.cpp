#include "tarnwick/game/ui/chat/ChatMessagesView.h"

#include "tarnwick/game/ui/chat/ChatView.h"
#include "tarnwick/ui/Colorize.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

FIELDS(ChatMessagesView, _contentText, _field, _ctColor, _trColor, _textColor, _errorColor)

void ChatMessagesView::WhenCreated() {
    _chat.SetUp(_contentText, _field, {.ct = _ctColor, .tr = _trColor, .text = _textColor});
}

void ChatMessagesView::Show() {
    if (IsShown()) return;
    View::Show();
    Refresh();
    _chat.Listen();
}

void ChatMessagesView::Hide() {
    if (!IsShown()) return;
    _chat.StopListening();
    View::Hide();
}

void ChatMessagesView::TakeOver(ChatView& other) {
    _chat.TakeFocusFrom(other.Text());
    other.Hide();
}

void ChatMessagesView::AddNotice(const std::string& text) {
    _chat.AddLine(Colorize(text, _textColor));
}
void ChatMessagesView::AddError(const std::string& text) {
    _chat.AddLine(Colorize(text, _errorColor));
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat

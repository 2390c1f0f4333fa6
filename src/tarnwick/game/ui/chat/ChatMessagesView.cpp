#include "tarnwick/game/ui/chat/ChatMessagesView.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

FIELDS(ChatMessagesView)

void ChatMessagesView::Show() {}
void ChatMessagesView::Hide() {}
void ChatMessagesView::Refresh() {}
void ChatMessagesView::AddError(const std::string& text) {}

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat

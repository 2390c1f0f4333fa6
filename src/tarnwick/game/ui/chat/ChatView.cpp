#include "tarnwick/game/ui/chat/ChatView.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

FIELDS(ChatView)

void ChatView::Show() {}
void ChatView::Hide() {}
void ChatView::Refresh() {}

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat

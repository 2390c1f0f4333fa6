#include "tarnwick/game/ui/chat/ChatButton.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

FIELDS(ChatButton)

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat

#include "tarnwick/game/voice/VoiceChatView.h"

namespace Vornhelm::Tarnwick::Game::UI::Voice {

FIELDS(VoiceChatView)

void VoiceChatView::Refresh() {}

}  // namespace Vornhelm::Tarnwick::Game::UI::Voice

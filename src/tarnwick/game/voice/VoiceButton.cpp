#include "tarnwick/game/voice/VoiceButton.h"

namespace Vornhelm::Tarnwick::Game::UI::Voice {

FIELDS(VoiceButton)

}  // namespace Vornhelm::Tarnwick::Game::UI::Voice

#include "tarnwick/game/voice/VoiceButton.h"

#include "tarnwick/game/voice/VoiceManager.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game::UI::Voice {

FIELDS(VoiceButton, _icon, _silentColor, _speakingColor, _noMicrophoneNote)

using Tarnwick::Voice::VoiceManager;

void VoiceButton::OnHeldChanged(bool isHeld) {
    const bool isSpeaking = VoiceManager::Instance()->IsSpeaking(RoomService::Client().LocalPlayer());
    _icon->SetColor(isSpeaking ? _speakingColor : _silentColor);
    if (!isHeld || isSpeaking) return;
    _noMicrophoneNote->SetActive(true);
    _hiding.Stop();
    _hiding = StartRoutine(HideNoteRoutine());
}

Routine VoiceButton::HideNoteRoutine() {
    co_yield Wait::Seconds(2);
    _noMicrophoneNote->SetActive(false);
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Voice

#include "tarnwick/game/voice/VoiceButton.h"

#include "tarnwick/game/voice/VoiceManager.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game::UI::Voice {

FIELDS(VoiceButton, _icon, _silentColor, _speakingColor, _noMicrophoneNote)

using Tarnwick::Voice::VoiceManager;

static bool IsSpeaking() {
    return VoiceManager::Instance()->IsSpeaking(RoomService::Client().LocalPlayer());
}

void VoiceButton::OnHeldChanged(bool isHeld) {
    _isHeld = isHeld;
    Refresh();
}

void VoiceButton::EachFrame() {
    HeldButton::EachFrame();
    if (_isHeld && _isSpeaking && !IsSpeaking()) Refresh();  // there is no microphone after all
}

void VoiceButton::Refresh() {
    _isSpeaking = IsSpeaking();
    _icon->SetColor(_isSpeaking ? _speakingColor : _silentColor);
    if (_isHeld && !_isSpeaking) _noMicrophoneNote->Show();
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Voice

#include "tarnwick/game/ui/chat/ChatPlayerView.h"

#include "tarnwick/game/ChatManager.h"
#include "tarnwick/game/voice/VoiceManager.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

FIELDS(ChatPlayerView, _popupPoint, _speakingState, _mutedState)

void ChatPlayerView::SetPlayer(const RoomPlayer& player) {
    PlayerView::SetPlayer(player);
    _player = player;
    const bool isMuted = ChatManager::HasInstance() && ChatManager::Instance()->IsMuted(player);
    _mutedState->SetActive(isMuted);
    _speakingState->SetActive(!isMuted && Voice::VoiceManager::Instance()->IsSpeaking(player));
}

void ChatPlayerView::OnPointerClick(const PointerEvent& event) {
    if (_clickHandler) _clickHandler(_player);
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat

#include "tarnwick/game/voice/VoiceManager.h"

namespace Vornhelm::Tarnwick::Voice {

FIELDS(VoiceManager)

void VoiceManager::Initialize(NetworkObjectPool& pool) {}
void VoiceManager::UpdateVoiceGroups() {}
void VoiceManager::StartSpeaking() {}
void VoiceManager::StopSpeaking() {}
void VoiceManager::Mute(const RoomPlayer& player) {}
void VoiceManager::Unmute(const RoomPlayer& player) {}

}  // namespace Vornhelm::Tarnwick::Voice

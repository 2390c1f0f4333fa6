#include "tarnwick/game/voice/VoiceAvatar.h"

#include "engine/scene/Clock.h"
#include "tarnwick/game/voice/VoiceManager.h"
#include "tarnwick/game/voice/VoicePlayer.h"
#include "tarnwick/player/PlayerProps.h"

namespace Vornhelm::Tarnwick::Voice {

FIELDS(VoiceAvatar)

using Game::PlayerProps;

namespace {
/// Who has changed sides speaks to others now: his packets only stop coming.
constexpr float Patience = 1;  // second
}  // namespace

void VoiceAvatar::OnCreated() {
    GetObject()->SetActive(false);
    _player = GetObject()->AddComponent<VoicePlayer>();
    _player->CreateSource();
    NetworkView()->SetStreaming(true);
}
void VoiceAvatar::Initialize() {
    GetObject()->SetActive(true);
}
void VoiceAvatar::OnReturnToPool() {
    _player->ResetPlayback();
    SetSpeaker(nullptr);
    GetObject()->SetActive(false);
}

void VoiceAvatar::WriteStream(Realtime::List& values, const Realtime::MessageInfo& info) {
    values.emplace_back(EncodeSamples(VoiceManager::Instance()->GetSamples()));
}

void VoiceAvatar::ReadStream(const Realtime::List& values, const Realtime::MessageInfo& info) {
    if (values.size() != 1) throw ArgumentError("a voice packet is one value");
    const Bytes bytes = values.front().As<Bytes>();
    if (!info.sender || VoiceManager::Instance()->IsMuted(info.sender)) return;
    // Who has just changed sides still gets what his former one says.
    if (PlayerProps::GetTeam(info.sender) != PlayerProps::GetTeam(RoomService::Client().LocalPlayer()))
        return;
    const Samples samples = DecodeSamples(bytes);
    _player->Play(samples);
    _lastPacketTime = Clock::Time();
    SetSpeaker(samples.empty() ? nullptr : info.sender);
}

void VoiceAvatar::SetSpeaker(const RoomPlayer& speaker) {
    const RoomPlayer former = std::exchange(_speaker, speaker);
    if (speaker) {
        VoiceManager::Instance()->SetSpeaking(speaker);
    } else if (former) {
        VoiceManager::Instance()->ClearSpeaking(former);
    }
}

void VoiceAvatar::EachFrame() {
    if (_speaker && Clock::Time() - _lastPacketTime > Patience) SetSpeaker(nullptr);
}

}  // namespace Vornhelm::Tarnwick::Voice

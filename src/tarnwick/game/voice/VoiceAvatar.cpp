#include "tarnwick/game/voice/VoiceAvatar.h"

#include "engine/scene/Clock.h"
#include "tarnwick/game/voice/VoiceManager.h"
#include "tarnwick/game/voice/VoicePlayer.h"
#include "tarnwick/player/PlayerProps.h"

namespace Vornhelm::Tarnwick::Voice {

FIELDS(VoiceAvatar)

using Game::PlayerProps;

namespace {
/// Seconds without packets after which the owner no longer counts as speaking. If the local player changes
/// teams, the packets simply stop arriving.
constexpr float PacketTimeout = 1;
/// The maximum number of lost packets in a row that are replaced. If more are lost, there is a pause.
constexpr uint32_t MaxReplacedPackets = 2;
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
    _lastSamples.clear();
    SetSpeaker(nullptr);
    GetObject()->SetActive(false);
}

void VoiceAvatar::WriteStream(Realtime::List& values, const Realtime::MessageInfo& info) {
    values.emplace_back(EncodeSamples(VoiceManager::Instance()->GetSamples()));
}

void VoiceAvatar::ReadStream(const Realtime::List& values, const Realtime::MessageInfo& info) {
    if (values.size() != 1) throw ArgumentError("a voice packet must have one value");
    const Bytes bytes = values.front().As<Bytes>();
    if (!info.sender || VoiceManager::Instance()->IsMuted(info.sender)) return;
    // A player who has just changed teams may still receive the voices of their former team.
    if (PlayerProps::GetTeam(info.sender) != PlayerProps::GetTeam(RoomService::Client().LocalPlayer()))
        return;
    Samples samples = DecodeSamples(bytes);
    // Repeat the last packet in place of a lost one. Otherwise, each loss would use up some of the playback
    // buffer, and there would soon be a pause.
    const uint32_t lost = info.number - std::exchange(_lastNumber, info.number) - 1;
    for (uint32_t i = 0; lost <= MaxReplacedPackets && i < lost; i++) _player->Play(_lastSamples);
    _player->Play(samples);
    _lastPacketTime = Clock::Time();
    SetSpeaker(samples.empty() ? nullptr : info.sender);
    _lastSamples = std::move(samples);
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
    if (_speaker && Clock::Time() - _lastPacketTime > PacketTimeout) SetSpeaker(nullptr);
}

}  // namespace Vornhelm::Tarnwick::Voice

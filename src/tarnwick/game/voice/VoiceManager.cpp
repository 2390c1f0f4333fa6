#include "tarnwick/game/voice/VoiceManager.h"

#include "tarnwick/game/voice/VoiceAvatar.h"
#include "tarnwick/game/voice/VoiceRecorder.h"
#include "tarnwick/player/PlayerProps.h"

namespace Vornhelm::Tarnwick::Voice {

FIELDS(VoiceManager)

using Game::PlayerProps;
using Game::Team;
using Settings::AudioSettingsStore;

namespace {

constexpr int AvatarCount = 10;
/// The interest groups through which each team receives its voices.
constexpr uint8_t CtGroup = 45, TrGroup = 46;

const RoomPlayer& LocalPlayer() {
    return RoomService::Client().LocalPlayer();
}

}  // namespace

// --- Set-up ---

void VoiceManager::Initialize(NetworkObjectPool& pool) {
    if (_recorder) throw InvalidOperationError("voice chat has already been initialised");
    _avatarName = pool.CreatePool<VoiceAvatar>(GetTransform(), AvatarCount);
    _recorder = GetObject()->AddComponent<VoiceRecorder>();
    AudioSettingsStore& store = AudioSettingsStore::Instance();
    if (store.Settings()->VoiceChat) {
        _isEnabled = true;
        UpdateVoiceGroups();
    }
    store.AddChangedListener({this, &VoiceManager::OnAudioSettingsChanged});
}

void VoiceManager::UpdateVoiceGroups() {
    if (!_recorder) throw InvalidOperationError("voice chat has not been initialised yet");
    if (!_isEnabled) return;
    DestroyLocalVoice();
    Realtime::Client& client = RoomService::Client();
    const Team team = PlayerProps::GetTeam(LocalPlayer());
    if (team == Team::None) {
        client.ChangeGroups({TrGroup, CtGroup}, {});
        return;
    }
    const uint8_t group = team == Team::Ct ? CtGroup : TrGroup;
    client.ChangeGroups({team == Team::Ct ? TrGroup : CtGroup}, {group});
    // Everybody gets the object, but only the team receives its stream.
    auto* const view = dynamic_cast<NetworkView*>(
        client.Instantiate(_avatarName, Vector3::Zero, Quaternion::Identity, group));
    if (!view) throw InvalidOperationError("the voice of the local player could not be created");
    _localVoice = ComponentExtensions::GetRequiredComponent<VoiceAvatar>(Ref<Component>(view));
}

void VoiceManager::DestroyLocalVoice() {
    if (_localVoice) RoomService::Client().Destroy(*_localVoice->NetworkView());
    _localVoice = nullptr;
}

void VoiceManager::DisableVoice() {
    StopSpeaking();
    DestroyLocalVoice();
    RoomService::Client().ChangeGroups({TrGroup, CtGroup}, {});
    _isEnabled = false;
}

void VoiceManager::OnAudioSettingsChanged(std::shared_ptr<Settings::Audio::AudioSettings> settings) {
    if (settings->VoiceChat == _isEnabled) return;
    if (settings->VoiceChat) {
        _isEnabled = true;
        UpdateVoiceGroups();
    } else {
        DisableVoice();
    }
    if (_enabledChangedHandler) _enabledChangedHandler(_isEnabled);
}

void VoiceManager::WhenDestroyed() {
    RoomSingleton::WhenDestroyed();
    AudioSettingsStore::Instance().RemoveChangedListener({this, &VoiceManager::OnAudioSettingsChanged});
}

// --- Speaking ---

void VoiceManager::StartSpeaking() {
    _recorder->StartSpeaking();
    if (_recorder->IsRecording()) SetSpeaking(LocalPlayer());
}
void VoiceManager::EachFrame() {
    if (_recorder && !_recorder->IsRecording()) ClearSpeaking(LocalPlayer());
}
void VoiceManager::StopSpeaking() {
    _recorder->StopSpeaking();
    ClearSpeaking(LocalPlayer());
}
Samples VoiceManager::GetSamples() {
    return _recorder->GetSamples();
}

void VoiceManager::SetSpeaking(const RoomPlayer& player) {
    if (_speakingPlayers.Add(player)) _started.Raise(player);
}
void VoiceManager::ClearSpeaking(const RoomPlayer& player) {
    if (_speakingPlayers.Remove(player)) _stopped.Raise(player);
}

void VoiceManager::Mute(const RoomPlayer& player) {
    if (_mutedPlayers.Add(player->ActorNumber())) ClearSpeaking(player);
}
void VoiceManager::OnPlayerLeft(const RoomPlayer& player) {
    _mutedPlayers.Remove(player->ActorNumber());
    ClearSpeaking(player);
}

}  // namespace Vornhelm::Tarnwick::Voice

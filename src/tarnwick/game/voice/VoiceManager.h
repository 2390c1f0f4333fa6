#pragma once

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/game/voice/VoiceSamples.h"
#include "tarnwick/room/NetworkObjectPool.h"
#include "tarnwick/room/RoomSingleton.h"
#include "tarnwick/settings/AudioSettingsStore.h"

namespace Vornhelm::Tarnwick::Voice {

class VoiceAvatar;
class VoiceRecorder;

/// Players of a team hear each other while they hold a button. All of it is off while the audio settings say
/// so.
///
///     VoiceRecorder → VoiceAvatar of the speaker ⇒ his avatar on each other client → VoicePlayer
class VoiceManager : public RoomSingleton<VoiceManager> {
    REFLECTED(VoiceManager, RoomSingleton<VoiceManager>)

  public:
    // --- Set-up ---

    /// Once a match, before players join a team. The voices' objects come from the pool.
    void Initialize(NetworkObjectPool& pool);
    /// After the local player has joined a team or changed it.
    void UpdateVoiceGroups();
    bool IsEnabled() const { return _isEnabled; }
    /// Is told when the settings have switched it.
    const Action<bool>& EnabledChangedHandler() const { return _enabledChangedHandler; }
    void SetEnabledChangedHandler(Action<bool> handler) { _enabledChangedHandler = std::move(handler); }

    // --- The local player ---

    /// IsSpeaking tells whether there is a microphone, if need be a moment later.
    void StartSpeaking();
    void StopSpeaking();
    /// What he has said since the last call.
    Samples GetSamples();

    // --- Who speaks ---

    bool IsSpeaking(const RoomPlayer& player) const { return _speakingPlayers.Contains(player); }
    const OrderedSet<RoomPlayer>& SpeakingPlayers() const { return _speakingPlayers; }
    void SetSpeaking(const RoomPlayer& player);
    void ClearSpeaking(const RoomPlayer& player);
    void AddPlayerStartedSpeaking(Action<const RoomPlayer&> handler) { _started.Add(std::move(handler)); }
    void RemovePlayerStartedSpeaking(const Action<const RoomPlayer&>& handler) { _started.Remove(handler); }
    void AddPlayerStoppedSpeaking(Action<const RoomPlayer&> handler) { _stopped.Add(std::move(handler)); }
    void RemovePlayerStoppedSpeaking(const Action<const RoomPlayer&>& handler) { _stopped.Remove(handler); }

    // --- Players whom the local player doesn't want to hear ---

    bool IsMuted(const RoomPlayer& player) const { return _mutedPlayers.Contains(player->ActorNumber()); }
    void Mute(const RoomPlayer& player);
    void Unmute(const RoomPlayer& player) { _mutedPlayers.Remove(player->ActorNumber()); }

    void OnPlayerLeft(const RoomPlayer& player) override;

  protected:
    void EachFrame() override;
    void WhenDestroyed() override;

  private:
    void OnAudioSettingsChanged(std::shared_ptr<Settings::Audio::AudioSettings> settings);
    void DisableVoice();
    void DestroyLocalVoice();

    Ref<VoiceRecorder> _recorder;  // none before Initialize
    std::string _avatarName;
    Ref<VoiceAvatar> _localVoice;
    bool _isEnabled = false;
    Action<bool> _enabledChangedHandler;
    OrderedSet<RoomPlayer> _speakingPlayers;
    OrderedSet<int32_t> _mutedPlayers;  // by actor number: the final scoreboard has copies of them
    Event<const RoomPlayer&> _started, _stopped;
};

}  // namespace Vornhelm::Tarnwick::Voice

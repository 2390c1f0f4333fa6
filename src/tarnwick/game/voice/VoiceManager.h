#pragma once

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/game/voice/VoiceSamples.h"
#include "tarnwick/room/NetworkObjectPool.h"
#include "tarnwick/room/RoomSingleton.h"
#include "tarnwick/settings/AudioSettingsStore.h"

namespace Vornhelm::Tarnwick::Voice {

class VoiceAvatar;
class VoiceRecorder;

/// Lets players speak to their team while they hold a button, unless voice chat is off in the audio settings.
///
///     VoiceRecorder → the speaker's VoiceAvatar ⇒ its copy on each teammate's client → VoicePlayer
class VoiceManager : public RoomSingleton<VoiceManager> {
    REFLECTED(VoiceManager, RoomSingleton<VoiceManager>)

  public:
    // --- Set-up ---

    /// Called once per match, before the local player joins a team. The voices' objects come from the pool.
    void Initialize(NetworkObjectPool& pool);
    /// Called when the local player has joined or changed teams.
    void UpdateVoiceGroups();
    bool IsEnabled() const { return _isEnabled; }
    /// Called when voice chat has been switched on or off in the settings.
    const Action<bool>& EnabledChangedHandler() const { return _enabledChangedHandler; }
    void SetEnabledChangedHandler(Action<bool> handler) { _enabledChangedHandler = std::move(handler); }

    // --- The local player ---

    /// If there is no microphone, IsSpeaking returns false afterwards, in some cases only after a moment.
    void StartSpeaking();
    void StopSpeaking();
    /// Returns the samples for the next packet.
    Samples GetSamples();

    // --- Speakers ---

    bool IsSpeaking(const RoomPlayer& player) const { return _speakingPlayers.Contains(player); }
    const OrderedSet<RoomPlayer>& SpeakingPlayers() const { return _speakingPlayers; }
    void SetSpeaking(const RoomPlayer& player);
    void ClearSpeaking(const RoomPlayer& player);
    void AddPlayerStartedSpeaking(Action<const RoomPlayer&> handler) { _started.Add(std::move(handler)); }
    void RemovePlayerStartedSpeaking(const Action<const RoomPlayer&>& handler) { _started.Remove(handler); }
    void AddPlayerStoppedSpeaking(Action<const RoomPlayer&> handler) { _stopped.Add(std::move(handler)); }
    void RemovePlayerStoppedSpeaking(const Action<const RoomPlayer&>& handler) { _stopped.Remove(handler); }

    // --- Players whom the local player has muted ---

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

    Ref<VoiceRecorder> _recorder;  // null before Initialize
    std::string _avatarName;
    Ref<VoiceAvatar> _localVoice;
    bool _isEnabled = false;
    Action<bool> _enabledChangedHandler;
    OrderedSet<RoomPlayer> _speakingPlayers;
    OrderedSet<int32_t> _mutedPlayers;  // by actor number: the final scoreboard has copies of the players
    Event<const RoomPlayer&> _started, _stopped;
};

}  // namespace Vornhelm::Tarnwick::Voice

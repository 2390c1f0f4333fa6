#pragma once

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/room/NetworkObjectPool.h"
#include "tarnwick/room/RoomSingleton.h"

namespace Vornhelm::Tarnwick::Voice {

/// Players of a team hear each other while they hold a button. All of it is off while the audio settings say
/// so.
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

    // --- Speaking ---

    void StartSpeaking();
    void StopSpeaking();
    bool IsSpeaking(const RoomPlayer& player) const { return _speakingPlayers.Contains(player); }
    const OrderedSet<RoomPlayer>& SpeakingPlayers() const { return _speakingPlayers; }
    void AddPlayerStartedSpeaking(Action<const RoomPlayer&> handler) { _started.Add(std::move(handler)); }
    void RemovePlayerStartedSpeaking(const Action<const RoomPlayer&>& handler) { _started.Remove(handler); }
    void AddPlayerStoppedSpeaking(Action<const RoomPlayer&> handler) { _stopped.Add(std::move(handler)); }
    void RemovePlayerStoppedSpeaking(const Action<const RoomPlayer&>& handler) { _stopped.Remove(handler); }

    // --- Players whom the local player doesn't want to hear ---

    bool IsMuted(const RoomPlayer& player) const { return _mutedPlayers.Contains(player); }
    void Mute(const RoomPlayer& player);
    void Unmute(const RoomPlayer& player);

  private:
    bool _isEnabled = false;
    Action<bool> _enabledChangedHandler;
    OrderedSet<RoomPlayer> _speakingPlayers, _mutedPlayers;
    Event<const RoomPlayer&> _started, _stopped;
};

}  // namespace Vornhelm::Tarnwick::Voice

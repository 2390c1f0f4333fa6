#pragma once

#include "engine/audio/AudioClip.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/game/voice/VoiceSamples.h"

namespace Vornhelm::Tarnwick::Voice {

/// Records the player's voice while they speak.
class VoiceRecorder : public Component {
    REFLECTED(VoiceRecorder, Component)

  public:
    /// Afterwards, IsRecording returns whether there is a microphone.
    void StartSpeaking();
    void StopSpeaking();
    bool IsRecording() const;

    /// Returns what has been said since the last call, or only the end of it after a long time. Empty while
    /// the player is silent.
    Samples GetSamples();

  protected:
    void WhenDisabled() override { StopSpeaking(); }

  private:
    AssetRef<AudioClip> _clip;  // null while the player is silent
    int _readPosition = 0;
};

}  // namespace Vornhelm::Tarnwick::Voice

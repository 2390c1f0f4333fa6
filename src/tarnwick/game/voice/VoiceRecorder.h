#pragma once

#include "engine/audio/AudioClip.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/game/voice/VoiceSamples.h"

namespace Vornhelm::Tarnwick::Voice {

/// Records the player's voice while they speak.
class VoiceRecorder : public Component {
    REFLECTED(VoiceRecorder, Component)

  public:
    /// If there is no microphone, IsRecording returns false afterwards, in some cases only after a moment.
    void StartSpeaking();
    void StopSpeaking();
    bool IsRecording() const;

    /// Returns what was recorded since the last call or, if that is more than 0.2 s, only its end. Empty
    /// while nothing is being recorded.
    Samples GetSamples();

  protected:
    void WhenDisabled() override { StopSpeaking(); }

  private:
    AssetRef<AudioClip> _clip;  // null before StartSpeaking and after StopSpeaking
    int _readPosition = 0;
};

}  // namespace Vornhelm::Tarnwick::Voice

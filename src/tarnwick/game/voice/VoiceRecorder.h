#pragma once

#include "engine/audio/AudioClip.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/game/voice/VoiceSamples.h"

namespace Vornhelm::Tarnwick::Voice {

/// Listens to the player while he speaks.
class VoiceRecorder : public Component {
    REFLECTED(VoiceRecorder, Component)

  public:
    /// IsRecording tells whether there is a microphone.
    void StartSpeaking();
    void StopSpeaking();
    bool IsRecording() const;

    /// What has been said since the last call. When that is long ago only the end of it; nothing while he is
    /// silent.
    Samples GetSamples();

  protected:
    void WhenDisabled() override { StopSpeaking(); }

  private:
    AssetRef<AudioClip> _clip;  // none while he is silent
    int _readPosition = 0;
};

}  // namespace Vornhelm::Tarnwick::Voice

#pragma once

#include <span>

#include "engine/audio/AudioSource.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/game/voice/VoiceSamples.h"

namespace Vornhelm::Tarnwick::Voice {

/// Plays a voice whose packets arrive at irregular intervals. Playback starts when more than 0.2 s have
/// arrived, and never lags more than 0.2 s behind.
class VoicePlayer : public Component {
    REFLECTED(VoicePlayer, Component)

  public:
    /// Call this once, before anything else.
    void CreateSource();

    void Play(std::span<const float> samples);
    /// Stops the playback until enough new samples have arrived.
    void ResetPlayback();

  protected:
    void EachFrame() override;

  private:
    /// Returns the position for the next samples.
    int WriteSamples(std::span<const float> samples, int position);
    /// Returns how far the playback is behind the received samples.
    int Lag() const;
    /// Stops the playback when it has reached the end of the received samples.
    void CheckOverrun();

    Ref<AudioSource> _source;
    int _writePosition = 0;
};

}  // namespace Vornhelm::Tarnwick::Voice

#pragma once

#include <span>

#include "engine/audio/AudioSource.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/game/voice/VoiceSamples.h"

namespace Vornhelm::Tarnwick::Voice {

/// Lets a voice sound that comes in packets, each a little too early or too late. It begins when 0.2 s are
/// there, and never lags further behind.
class VoicePlayer : public Component {
    REFLECTED(VoicePlayer, Component)

  public:
    /// Once, before anything else.
    void CreateSource();

    void Play(std::span<const float> samples);
    /// Silent, and as new.
    void ResetPlayback();

  protected:
    void EachFrame() override;

  private:
    /// Where the next samples go.
    int WriteSamples(std::span<const float> samples, int position);
    /// How far the loudspeaker is behind what has come.
    int Lag() const;
    /// Falls silent when the loudspeaker has come to the end of what there is.
    void CheckOverrun();

    Ref<AudioSource> _source;
    int _writePosition = 0;
};

}  // namespace Vornhelm::Tarnwick::Voice

#pragma once

#include <memory>
#include <mutex>
#include <span>
#include <utility>
#include <vector>

#include "engine/audio/AudioClip.h"

namespace Engine {

/// Adds up all playing clips to two channels. The loudspeaker's thread takes the result; tests take it as
/// well.
///
/// Everything is mixed here rather than by a sound library: clips that are written while they play, and
/// automatic fire whose shots must follow each other to the sample, need no tricks that way.
class Mixer {
  public:
    static constexpr int Frequency = 48'000;

    /// How a clip sounds. It can change while it plays; changes are smooth.
    struct Sound {
        float left = 1, right = 1;
        float pitch = 1;
        /// 0: clear, towards 1: muffled, as from behind.
        float muffling = 0;
    };
    struct Play {
        std::shared_ptr<const AudioClip> clip;
        Sound sound;
        bool loops = false;
        /// Above 0: starts the clip again and again after that many seconds, whether it has ended or not.
        float interval = 0;
        /// How much a repetition may differ: 0.03 for 3 % in pitch, and about as much in volume. No two shots
        /// of a burst are alike.
        float spread = 0;
    };

    /// Number of a playing clip; never used again.
    using Voice = uint64_t;

    Voice Start(const Play& play);
    void Change(Voice voice, const Sound& sound);
    /// A loop or repetition ends with what has begun.
    void Release(Voice voice);
    /// Goes silent within that time; at once for 0.
    void Stop(Voice voice, float seconds = 0);
    bool IsPlaying(Voice voice) const;
    /// Where the clip is played at the moment, in samples.
    int Position(Voice voice) const;
    /// Goes on from there. Beyond the clip's ends its first or last sample is taken.
    void SetPosition(Voice voice, int sample);
    int VoiceCount() const;

    /// The next samples, left and right side by side.
    void Render(std::span<float> output);

  private:
    struct Playing {
        Voice voice;
        Play play;
        Sound heard;           // on its way to play.sound
        double position = 0;   // in the clip's samples
        double untilNext = 0;  // output samples until the next repetition
        bool isReleased = false;
        bool isSilent = false;  // a repetition whose own clip has ended
        float fade = 1, fadeStep = 0;
        float lastLeft = 0, lastRight = 0;
    };

    const Playing* Find(Voice voice) const;
    Playing* Find(Voice voice) { return const_cast<Playing*>(std::as_const(*this).Find(voice)); }
    /// False when it has ended.
    static bool Add(Playing& playing, std::span<float> output);

    mutable std::mutex _mutex;
    std::vector<Playing> _playing;
    Voice _last = 0;
    uint32_t _chance = 1;  // the next repetition's difference
};

}  // namespace Engine

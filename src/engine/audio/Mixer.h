#pragma once

#include <memory>
#include <mutex>
#include <span>
#include <utility>
#include <vector>

#include "engine/audio/AudioClip.h"

namespace Engine {

/// Mixes all playing clips to two channels, for the audio device's thread and for tests.
///
/// This is not left to a sound library, because that would need tricks for clips that are written while they
/// play, and for automatic fire, whose shots must follow each other to the exact sample.
class Mixer {
  public:
    static constexpr int Frequency = 48'000;

    /// How a clip sounds. It can change while the clip plays; volume and muffling change smoothly.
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
        /// If above 0, the clip starts again after this many seconds, whether it has ended or not.
        float interval = 0;
        /// How much repetitions may differ, so that the shots of a burst don't all sound alike: 0.03 for 3 %
        /// in pitch, and about as much in volume.
        float spread = 0;
    };

    /// Identifies a playing clip; never reused.
    using Voice = uint64_t;

    Voice Start(const Play& play);
    void Change(Voice voice, const Sound& sound);
    /// Lets a loop or repetition end with what has already started.
    void Release(Voice voice);
    /// Fades out within this time, or stops immediately if it is 0. Repetitions that have already started
    /// still play to their end.
    void Stop(Voice voice, float seconds = 0);
    bool IsPlaying(Voice voice) const;
    /// Returns the current position in the clip, in samples.
    int Position(Voice voice) const;
    /// Continues from this position. Outside the clip, its first or last sample is used.
    void SetPosition(Voice voice, int sample);
    int VoiceCount() const;

    /// Renders the next samples, with left and right interleaved.
    void Render(std::span<float> output);

  private:
    struct Playing {
        Voice voice;
        Play play;
        Sound heard;           // moves towards play.sound
        double position = 0;   // in the clip's samples
        double untilNext = 0;  // output samples until the next repetition
        bool isReleased = false;
        bool isSilent = false;  // the first pass has ended, but it still repeats
        float fade = 1, fadeStep = 0;
        float lastLeft = 0, lastRight = 0;
    };

    const Playing* Find(Voice voice) const;
    Playing* Find(Voice voice) { return const_cast<Playing*>(std::as_const(*this).Find(voice)); }
    /// Returns false once the clip has ended or faded out.
    static bool Add(Playing& playing, std::span<float> output);

    mutable std::mutex _mutex;
    std::vector<Playing> _playing;
    Voice _last = 0;
    uint32_t _randomState = 1;  // random state for the differences between repetitions
};

}  // namespace Engine

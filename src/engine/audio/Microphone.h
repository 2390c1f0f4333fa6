#pragma once

#include "engine/audio/AudioClip.h"

namespace Engine {

/// The machine's default microphone. It records into a clip, and starts over when the clip is full.
class Microphone {
  public:
    /// Returns null if the machine has no sound at all.
    static AssetRef<AudioClip> Start(int seconds, int frequency);
    static void End();
    /// Recording ends by itself if there is no microphone, which the machine may take a moment to find out.
    static bool IsRecording();
    /// Writes the latest sound to the clip. Returns the position of the next sample.
    static int Position();

    /// For tests and scripts: replaces the machine's microphone.
    class Input {
      public:
        virtual ~Input() = default;
        /// Writes what was heard since the last call, in samples at this frequency, as far as there is room.
        /// Returns the number of samples.
        virtual size_t Read(std::span<float> samples, int frequency) = 0;
        virtual bool IsAvailable() const { return true; }
    };
    static void SetInput(std::shared_ptr<Input> input);
};

}  // namespace Engine

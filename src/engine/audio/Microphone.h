#pragma once

#include "engine/audio/AudioClip.h"

namespace Engine {

/// The machine's default microphone. It records into a clip that starts again when it is full.
class Microphone {
  public:
    /// None when the machine has no sound at all.
    static AssetRef<AudioClip> Start(int seconds, int frequency);
    static void End();
    /// A machine may take a moment to find out that there is no microphone: it ends by itself then.
    static bool IsRecording();
    /// Where the next sample goes.
    static int Position();

    /// For tests and scripts: gives what a microphone would hear instead of the machine's own.
    class Input {
      public:
        virtual ~Input() = default;
        /// Takes what has been heard since the last call, in samples of that frequency; at most as much as
        /// there is room for.
        virtual size_t Take(std::span<float> samples, int frequency) = 0;
        virtual bool IsThere() const { return true; }
    };
    static void SetInput(std::shared_ptr<Input> input);
};

}  // namespace Engine

#pragma once

#include <atomic>
#include <span>
#include <vector>

#include "engine/runtime/Bytes.h"
#include "engine/scene/Asset.h"

namespace Engine {

/// A sound as samples from -1 to 1. It may be played while code still writes into it.
class AudioClip : public Asset {
    REFLECTED(AudioClip, Asset)

  public:
    AudioClip() = default;
    /// A silent one, to be filled by code.
    AudioClip(std::string name, int samples, int channels, int frequency);
    /// From a WAV file with 8 or 16 bits; ArgumentError when the bytes are none.
    static std::shared_ptr<AudioClip> FromWav(ByteView bytes);

    int Samples() const { return _channels == 0 ? 0 : int(_data.size()) / _channels; }  // of each channel
    int Channels() const { return _channels; }
    int Frequency() const { return _frequency; }
    /// In seconds, also where nothing can sound.
    float Length() const { return _frequency == 0 ? 0 : float(Samples()) / float(_frequency); }

    /// Channels lie side by side. Both go on at the start when they reach the end.
    void SetData(std::span<const float> samples, int offset);
    void GetData(std::span<float> samples, int offset) const;

    /// One value, for the mixer.
    float At(int sample, int channel) const {
        return std::atomic_ref(const_cast<float&>(_data[size_t(sample * _channels + channel)]))
            .load(std::memory_order_relaxed);
    }

  private:
    int _channels = 0;
    int _frequency = 0;
    std::vector<float> _data;
};

}  // namespace Engine

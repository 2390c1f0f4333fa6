#pragma once

#include <atomic>
#include <span>
#include <vector>

#include "engine/runtime/Bytes.h"
#include "engine/scene/Asset.h"

namespace Engine {

/// A sound as samples from -1 to 1. It can be played while code is still writing to it.
class AudioClip : public Asset {
    REFLECTED(AudioClip, Asset)

  public:
    AudioClip() = default;
    /// Creates a silent clip, to be filled by code.
    AudioClip(std::string name, int samples, int channels, int frequency);
    /// Decodes an uncompressed WAV file with 8 or 16 bits and one or two channels. Throws ArgumentError for
    /// any other data.
    static std::shared_ptr<AudioClip> FromWav(ByteView bytes);

    int Samples() const { return _channels == 0 ? 0 : int(_data.size()) / _channels; }  // per channel
    int Channels() const { return _channels; }
    int Frequency() const { return _frequency; }
    /// In seconds.
    float Length() const { return _frequency == 0 ? 0 : float(Samples()) / float(_frequency); }

    /// Channels are interleaved. Both functions continue at the start when they reach the end.
    void SetData(std::span<const float> samples, int offset);
    void GetData(std::span<float> samples, int offset) const;

    /// Returns one value, for the mixer.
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

#include "engine/audio/AudioClip.h"

#include <cstring>

#include "engine/data/Files.h"
#include "engine/scene/Assets.h"

namespace Engine {

FIELDS(AudioClip)

namespace {

template <class T>
T Read(ByteView bytes, size_t at) {
    if (at + sizeof(T) > bytes.size()) throw ArgumentError("the WAV file is truncated");
    T value;
    std::memcpy(&value, bytes.data() + at, sizeof(T));
    return value;
}

const bool readsWav = [] {
    Assets::AddReader(".wav", [](const std::string& file, const Type& type) -> std::shared_ptr<Asset> {
        if (!AudioClip::StaticType().IsA(type)) return nullptr;
        return AudioClip::FromWav(ReadFile(file).value());
    });
    return true;
}();

}  // namespace

AudioClip::AudioClip(std::string name, int samples, int channels, int frequency)
    : _channels(channels), _frequency(frequency), _data(size_t(samples) * size_t(channels)) {
    SetName(std::move(name));
}

std::shared_ptr<AudioClip> AudioClip::FromWav(ByteView bytes) {
    constexpr uint16_t plainSamples = 1;
    const auto hasMark = [&](size_t at, const char* mark) {
        return at + 4 <= bytes.size() && std::memcmp(bytes.data() + at, mark, 4) == 0;
    };
    if (!hasMark(0, "RIFF") || !hasMark(8, "WAVE")) throw ArgumentError("this is not a WAV file");

    int channels = 0, frequency = 0, bits = 0;
    for (size_t at = 12; at + 8 <= bytes.size();) {
        const size_t size = Read<uint32_t>(bytes, at + 4);
        const size_t start = at + 8;
        if (hasMark(at, "fmt ")) {
            if (Read<uint16_t>(bytes, start) != plainSamples) throw ArgumentError("the sound is compressed");
            channels = Read<uint16_t>(bytes, start + 2);
            frequency = int(Read<uint32_t>(bytes, start + 4));
            bits = Read<uint16_t>(bytes, start + 14);
        } else if (hasMark(at, "data")) {
            if (channels < 1 || channels > 2 || frequency < 1 || (bits != 8 && bits != 16)) {
                throw ArgumentError("the sound needs one or two channels with 8 or 16 bits");
            }
            const size_t bytesEach = size_t(bits / 8);
            const size_t count = std::min(size, bytes.size() - start) / bytesEach / size_t(channels);
            auto clip = std::make_shared<AudioClip>("", int(count), channels, frequency);
            for (size_t i = 0; i < clip->_data.size(); i++) {
                clip->_data[i] = bits == 16 ? float(Read<int16_t>(bytes, start + 2 * i)) / 32768
                                            : (float(bytes[start + i]) - 128) / 128;
            }
            return clip;
        }
        at = start + size + size % 2;
    }
    throw ArgumentError("the WAV file contains no sound");
}

void AudioClip::SetData(std::span<const float> samples, int offset) {
    if (_data.empty()) throw InvalidOperationError("the clip '" + Name() + "' has no room for samples");
    size_t place = size_t(offset) * size_t(_channels) % _data.size();
    for (const float sample : samples) {
        std::atomic_ref(_data[place]).store(sample, std::memory_order_relaxed);
        place = (place + 1) % _data.size();
    }
}

void AudioClip::GetData(std::span<float> samples, int offset) const {
    if (_data.empty()) throw InvalidOperationError("the clip '" + Name() + "' has no samples");
    size_t place = size_t(offset) * size_t(_channels) % _data.size();
    for (float& sample : samples) {
        sample = std::atomic_ref(const_cast<float&>(_data[place])).load(std::memory_order_relaxed);
        place = (place + 1) % _data.size();
    }
}

}  // namespace Engine

#pragma once

#include "tarnwick/settings/SettingsStore.h"

namespace Vornhelm::Tarnwick::Settings {

namespace Audio {
struct AudioSettings {
    RECORD(AudioSettings)
    float Volume = 0.7f;  // 0 to 1
    bool VoiceChat = false;
    float VoiceVolume = 1;
};
}  // namespace Audio

class AudioSettingsStore : public SettingsStore<AudioSettingsStore, Audio::AudioSettings> {
  public:
    static constexpr const char* Name = "audio";
    explicit AudioSettingsStore(std::shared_ptr<IJsonStore> storage);

    /// Sets the engine's volume.
    static void ApplyVolume(const Audio::AudioSettings& settings);

    void Apply(Audio::AudioSettings& settings) { ApplyVolume(settings); }
};

}  // namespace Vornhelm::Tarnwick::Settings

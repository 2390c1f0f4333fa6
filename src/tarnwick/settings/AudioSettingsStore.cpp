#include "tarnwick/settings/AudioSettingsStore.h"

#include "engine/audio/AudioSystem.h"

namespace Vornhelm::Tarnwick::Settings {

namespace Audio {
FIELDS(AudioSettings, Volume, VoiceChat, VoiceVolume)
}

AudioSettingsStore::AudioSettingsStore(std::shared_ptr<IJsonStore> storage)
    : SettingsStore(std::move(storage)) {
    ApplyVolume(*_settings);
}
void AudioSettingsStore::ApplyVolume(const Audio::AudioSettings& settings) {
    AudioSystem::Current().SetListenerVolume(settings.Volume);
}

}  // namespace Vornhelm::Tarnwick::Settings

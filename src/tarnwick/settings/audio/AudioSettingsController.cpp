#include "tarnwick/settings/audio/AudioSettingsController.h"

#include "tarnwick/settings/AudioSettingsStore.h"

namespace Vornhelm::Tarnwick::Settings::Audio {

FIELDS(AudioSettingsController, _volumeField, _voiceChatToogle, _voiceVolumeField)

void AudioSettingsController::Init() {
    SettingsTabController::Init();
    _volumeField->Slider()->SetRange(0, 1);
    Watch<float>(_volumeField);
    Watch(_voiceChatToogle);
    Watch<float>(_voiceVolumeField);
}

void AudioSettingsController::ShowSettings() {
    Show(*AudioSettingsStore::Instance().Settings());
}
void AudioSettingsController::Revert() {
    Show(AudioSettingsStore::CreateDefaults());
}

void AudioSettingsController::Show(const AudioSettings& settings) {
    _volumeField->SetValue(settings.Volume);
    _voiceChatToogle->SetOn(settings.VoiceChat);
    _voiceVolumeField->SetValue(settings.VoiceVolume);
}

Routine AudioSettingsController::SaveRoutine() {
    AudioSettingsStore& store = AudioSettingsStore::Instance();
    const auto settings = store.Settings();
    settings->Volume = _volumeField->Value();
    settings->VoiceChat = _voiceChatToogle->IsOn();
    settings->VoiceVolume = _voiceVolumeField->Value();
    return store.ApplySettingsRoutine(settings);
}

}  // namespace Vornhelm::Tarnwick::Settings::Audio

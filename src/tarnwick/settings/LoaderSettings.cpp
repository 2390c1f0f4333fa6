#include "tarnwick/settings/LoaderSettings.h"

#include "tarnwick/settings/AudioSettingsStore.h"
#include "tarnwick/settings/ControlsSettingsStore.h"
#include "tarnwick/settings/GameSettingsStore.h"
#include "tarnwick/settings/VideoSettingsStore.h"

namespace Vornhelm::Tarnwick::Settings {

void LoaderSettings::Initialize(const std::shared_ptr<IJsonStore>& storage) {
    VideoSettingsStore::Create(storage);
    ControlsSettingsStore::Create(storage);
    AudioSettingsStore::Create(storage);
    GameSettingsStore::Create(storage);
    _initialized = true;
}

void LoaderSettings::EnsureInitialized() {
    if (!_initialized) Initialize(std::make_shared<LocalJsonStore>());
}

}  // namespace Vornhelm::Tarnwick::Settings

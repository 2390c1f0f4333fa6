#include "tarnwick/settings/VideoSettingsStore.h"

#include "engine/scene/Assets.h"
#include "engine/system/Device.h"
#include "engine/system/Quality.h"

namespace Vornhelm::Tarnwick::Settings {

namespace Video {
FIELDS(VideoSettings, MaterialQuality, ModelQuality, TextureQuality, EffectsQuality, ResolutionQuality,
       AnisoFiltering)
}

namespace {

using Video::QualityLevel;

constexpr int MemoryForHighQuality = 1100;  // MB
constexpr int UnlimitedFrameRate = 999;

/// Returns the number of steps below the best quality, as the engine counts them.
int StepsBelowBest(QualityLevel level) {
    switch (level) {
        case QualityLevel::VeryHigh:
        case QualityLevel::High:
            return 0;
        case QualityLevel::Medium:
            return 1;
        case QualityLevel::Low:
            return 2;
        case QualityLevel::VeryLow:
        case QualityLevel::Disabled:
            return 3;
    }
    throw OutOfRangeError(Format("there is no quality level {0}", int(level)));
}

float ResolutionScale(QualityLevel level) {
    switch (level) {
        case QualityLevel::Medium:
            return 0.8f;
        case QualityLevel::Low:
            return 0.6f;
        case QualityLevel::VeryLow:
        case QualityLevel::Disabled:
            return 0.4f;
        default:
            return 1.0f;
    }
}

}  // namespace

VideoSettingsStore& VideoSettingsStore::Instance() {
    if (!_instance) Create(std::make_shared<LocalJsonStore>());
    return *_instance;
}

void VideoSettingsStore::Create(std::shared_ptr<IJsonStore> storage) {
    _instance = std::make_shared<VideoSettingsStore>(std::move(storage));
}

VideoSettingsStore::VideoSettingsStore(std::shared_ptr<IJsonStore> storage)
    : _key(SettingsKey("video")), _storage(std::move(storage)), _settings(CreateDefaults()) {
    if (!_storage) throw ArgumentNullError("settings need a storage");
    ReadSettings(_storage->ReadText(_key), _settings);
    ApplyAll(VideoSettings(_settings));
}

VideoSettingsStore::VideoSettings VideoSettingsStore::CreateDefaults() {
    using enum QualityLevel;
    return Device::Current().memory >= MemoryForHighQuality
               ? VideoSettings{High, High, High, Medium, High, false}
               : VideoSettings{Low, Low, Low, VeryLow, Medium, false};
}

void VideoSettingsStore::ApplyAll(const VideoSettings& settings) {
    SetModelQuality(settings.ModelQuality);
    SetMaterialQuality(settings.MaterialQuality);
    SetTextureQuality(settings.TextureQuality);
    SetEffectsQuality(settings.EffectsQuality);
    SetAnisoFiltering(settings.AnisoFiltering);
    SetResolutionQuality(settings.ResolutionQuality);
    Device::Current().screen.targetFrameRate = UnlimitedFrameRate;
}

template <class T>
void VideoSettingsStore::Change(T& field, T value, const Event<>& changed) {
    if (field == value) return;
    field = value;
    changed.Raise();
}

void VideoSettingsStore::SetModelQuality(QualityLevel level) {
    Quality::Current().maximumLevelOfDetail = StepsBelowBest(level);
    Change(_settings.ModelQuality, level, _modelLodChanged);
}
void VideoSettingsStore::SetMaterialQuality(QualityLevel level) {
    Change(_settings.MaterialQuality, level, _qualityLevelChanged);
}
void VideoSettingsStore::SetTextureQuality(QualityLevel level) {
    Quality::Current().textureLimit = StepsBelowBest(level);
    _settings.TextureQuality = level;
}
void VideoSettingsStore::SetEffectsQuality(QualityLevel level) {
    Change(_settings.EffectsQuality, level, _effectsQualityChanged);
}
void VideoSettingsStore::SetAnisoFiltering(bool isOn) {
    Change(_settings.AnisoFiltering, isOn, _toggleChanged);
}
void VideoSettingsStore::SetResolutionQuality(QualityLevel level) {
    _settings.ResolutionQuality = level;
    if (_isResolutionScaled) ApplyResolution();
}

void VideoSettingsStore::ApplyResolution() {
    Device& device = Device::Current();
    if (device.IsAndroid()) {
        const float scale = ResolutionScale(_settings.ResolutionQuality);
        device.screen.SetResolution(int(scale * float(device.screen.nativeWidth)),
                                    int(scale * float(device.screen.nativeHeight)));
    }
    _isResolutionScaled = true;
}

void VideoSettingsStore::RestoreResolution() {
    Device& device = Device::Current();
    if (device.IsAndroid())
        device.screen.SetResolution(device.screen.nativeWidth, device.screen.nativeHeight);
    _isResolutionScaled = false;
}

Routine VideoSettingsStore::ApplySettingsRoutine(VideoSettings settings) {
    const std::shared_ptr<VideoSettingsStore> kept = _instance;  // the menu's next start replaces the store
    ApplyAll(settings);
    co_yield _storage->WriteRoutine(_key, _settings);
    co_yield Assets::UnloadUnused();
}

}  // namespace Vornhelm::Tarnwick::Settings

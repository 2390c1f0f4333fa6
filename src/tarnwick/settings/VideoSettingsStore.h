#pragma once

#include "tarnwick/settings/SettingsStore.h"

namespace Vornhelm::Tarnwick::Settings {

namespace Video {

enum class QualityLevel : int32_t { VeryHigh = 4, High = 3, Medium = 2, Low = 1, VeryLow = 0, Disabled = -1 };
ENUM_NAMES(QualityLevel, VeryHigh, High, Medium, Low, VeryLow, Disabled)

struct VideoSettings {
    RECORD(VideoSettings)
    QualityLevel MaterialQuality{};
    QualityLevel ModelQuality{};
    QualityLevel TextureQuality{};
    QualityLevel EffectsQuality{};
    /// The quality of the resolution, on phones whose system lets the game choose it.
    QualityLevel ResolutionQuality{};
    /// Whether weapon skins stay sharp at flat angles.
    bool AnisoFiltering = false;
};

}  // namespace Video

/// Holds the video settings and applies them. The record is the same object throughout the store's lifetime.
class VideoSettingsStore {
  public:
    using QualityLevel = Video::QualityLevel;
    using VideoSettings = Video::VideoSettings;

    static VideoSettingsStore& Instance();
    static void Create(std::shared_ptr<IJsonStore> storage);
    explicit VideoSettingsStore(std::shared_ptr<IJsonStore> storage);

    const VideoSettings& Get() const { return _settings; }
    /// Returns settings that suit the device's memory.
    static VideoSettings CreateDefaults();

    // --- The values; a change raises the value's event, if it has one ---

    void ApplyAll(const VideoSettings& settings);
    void SetModelQuality(QualityLevel level);
    void SetMaterialQuality(QualityLevel level);
    void SetTextureQuality(QualityLevel level);
    void SetEffectsQuality(QualityLevel level);
    void SetAnisoFiltering(bool isOn);
    /// Takes effect at once during a match, otherwise in the next one.
    void SetResolutionQuality(QualityLevel level);
    QualityLevel MaterialQuality() const { return _settings.MaterialQuality; }
    QualityLevel EffectsQuality() const { return _settings.EffectsQuality; }
    bool AnisoFiltering() const { return _settings.AnisoFiltering; }

    /// Matches use the chosen resolution, and the menu uses the display's own.
    void ApplyResolution();
    void RestoreResolution();

    /// Applies the values, stores them, and unloads assets that are no longer needed.
    Routine ApplySettingsRoutine(VideoSettings settings);

    // --- Changes ---

    void AddModelLodChanged(const Action<>& listener) { _modelLodChanged.Add(listener); }
    void RemoveModelLodChanged(const Action<>& listener) { _modelLodChanged.Remove(listener); }
    void AddQualityLevelChanged(const Action<>& listener) { _qualityLevelChanged.Add(listener); }
    void RemoveQualityLevelChanged(const Action<>& listener) { _qualityLevelChanged.Remove(listener); }
    void AddEffectsQualityChanged(const Action<>& listener) { _effectsQualityChanged.Add(listener); }
    void RemoveEffectsQualityChanged(const Action<>& listener) { _effectsQualityChanged.Remove(listener); }
    void AddToggleChanged(const Action<>& listener) { _toggleChanged.Add(listener); }
    void RemoveToggleChanged(const Action<>& listener) { _toggleChanged.Remove(listener); }

  private:
    template <class T>
    void Change(T& field, T value, const Event<>& changed);

    static inline std::shared_ptr<VideoSettingsStore> _instance;

    const std::string _key;
    const std::shared_ptr<IJsonStore> _storage;
    VideoSettings _settings;
    bool _isResolutionScaled = false;
    Event<> _modelLodChanged, _qualityLevelChanged, _effectsQualityChanged, _toggleChanged;
};

}  // namespace Vornhelm::Tarnwick::Settings

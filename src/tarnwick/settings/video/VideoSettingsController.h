#pragma once

#include "tarnwick/settings/SettingsTabController.h"
#include "tarnwick/settings/video/QualityLvlField.h"

namespace Vornhelm::Tarnwick::Settings::Video {

/// The tab with the video settings.
class VideoSettingsController : public SettingsTabController<VideoSettingsController> {
    REFLECTED(VideoSettingsController, SettingsTabController<VideoSettingsController>)

  public:
    void Init() override;
    void Revert() override;

  protected:
    void ShowSettings() override;
    Routine SaveRoutine() override;

  private:
    Ref<QualityLvlField> AddRow(const LocalizationTerms::Text& text);
    void Show(const VideoSettings& settings);

    Ref<QualityLvlRow> _qualityLvlTemplate;
    Ref<Toggle> _anisoLevelToggle;

    Ref<QualityLvlField> _materialField, _textureField, _modelField, _effectsField, _resolutionField;
};

}  // namespace Vornhelm::Tarnwick::Settings::Video

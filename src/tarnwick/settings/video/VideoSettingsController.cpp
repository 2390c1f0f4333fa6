#include "tarnwick/settings/video/VideoSettingsController.h"

#include "engine/system/Device.h"

namespace Vornhelm::Tarnwick::Settings::Video {

FIELDS(VideoSettingsController, _qualityLvlTemplate, _anisoLevelToggle)

void VideoSettingsController::Init() {
    using Terms = LocalizationTerms::VideoSettings;
    SettingsTabController::Init();
    _qualityLvlTemplate->Hide();
    _materialField = AddRow(Terms::Text5());
    _textureField = AddRow(Terms::Text3());
    _modelField = AddRow(Terms::Text2());
    _effectsField = AddRow(Terms::Text4());
    _resolutionField = AddRow(Terms::Text1());
    if (!Device::Current().IsAndroid()) {  // only Android lets the game choose the resolution
        _resolutionField->GetObject()->FindInAncestors<QualityLvlRow>()->Hide();
    }
    _anisoLevelToggle->GetTransform()->Parent()->SetAsLastSibling();
    Watch(_anisoLevelToggle);
}

Ref<QualityLvlField> VideoSettingsController::AddRow(const LocalizationTerms::Text& text) {
    const Ref<QualityLvlRow> row = Copy(_qualityLvlTemplate, _qualityLvlTemplate->GetTransform()->Parent());
    row->LabelText()->SetText(text.value_or(""));
    row->Show();
    row->Field()->SetRange(QualityLevel::VeryLow, QualityLevel::High);
    Watch<QualityLevel>(row->Field());
    return row->Field();
}

void VideoSettingsController::ShowSettings() {
    Show(VideoSettingsStore::Instance().Get());
}
void VideoSettingsController::Revert() {
    Show(VideoSettingsStore::CreateDefaults());
}

void VideoSettingsController::Show(const VideoSettings& settings) {
    // No row offers to switch its quality off.
    const auto show = [](const Ref<QualityLvlField>& field, QualityLevel level) {
        field->SetValue(std::max(level, QualityLevel::VeryLow));
    };
    show(_materialField, settings.MaterialQuality);
    show(_textureField, settings.TextureQuality);
    show(_modelField, settings.ModelQuality);
    show(_effectsField, settings.EffectsQuality);
    show(_resolutionField, settings.ResolutionQuality);
    _anisoLevelToggle->SetOn(settings.AnisoFiltering);
}

Routine VideoSettingsController::SaveRoutine() {
    VideoSettings settings;
    settings.MaterialQuality = _materialField->Value();
    settings.ModelQuality = _modelField->Value();
    settings.TextureQuality = _textureField->Value();
    settings.EffectsQuality = _effectsField->Value();
    settings.ResolutionQuality = _resolutionField->Value();
    settings.AnisoFiltering = _anisoLevelToggle->IsOn();
    return VideoSettingsStore::Instance().ApplySettingsRoutine(settings);
}

}  // namespace Vornhelm::Tarnwick::Settings::Video

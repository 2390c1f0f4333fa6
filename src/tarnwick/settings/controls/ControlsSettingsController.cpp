#include "tarnwick/settings/controls/ControlsSettingsController.h"

#include <algorithm>

namespace Vornhelm::Tarnwick::Settings {

FIELDS(ControlsSettingsController, _sensitivitySlider, _scopeSensitiviySlider, _accelerationSlider,
       _jumpTypeField, _joysticTypeField, _shootButtonEnabledField, _sightColorField, _sightTypeField,
       _customizationButton, _customizationController)

namespace {

std::string JumpTypeName(const bool& isDoubleTap) {
    using Terms = LocalizationTerms::Common;
    return *(isDoubleTap ? Terms::Text11() : Terms::Text13());
}

}  // namespace

void ControlsSettingsController::Init() {
    SettingsTabController::Init();
    for (const Ref<FloatSlider>& field : {_sensitivitySlider, _scopeSensitiviySlider, _accelerationSlider}) {
        field->Slider()->SetRange(ControlsSettings::MinSensitivity, ControlsSettings::MaxSensitivity);
        Watch<float>(field);
    }
    _jumpTypeField->SetFormatter(&JumpTypeName);
    _jumpTypeField->SetValues({true, false});
    _joysticTypeField->SetValues({JoystickType::FreeTouch, JoystickType::Fixed, JoystickType::Floating});
    _sightColorField->SetOptions(
        {ControlsSettings::DefaultSightColor, "#ffffff", "#ffd400", "#ff4040", "#40c8ff", "#ff60e0"});
    _sightTypeField->SetOptions({AimSightType::DefaultDynamic, AimSightType::ClassicDynamic,
                                 AimSightType::ClassicStatic, AimSightType::Point});
    Watch<bool>(_jumpTypeField);
    Watch<JoystickType>(_joysticTypeField);
    Watch(_shootButtonEnabledField);
    Watch<AimSightType>(_sightTypeField);
    _sightColorField->SetValueChangedHandler({this, [this](const std::string& color) {
                                                  MarkChanged();
                                                  _sightTypeField->SetPreviewColor(color);
                                              }});
    const auto arrangement = _customizationController->GetComponent<TabControllerInterface>();
    arrangement->Init();
    // Save first: the settings above determine which buttons there are to arrange.
    _customizationButton->Clicked().Add({this, [this, arrangement] {
                                             StartSave({this, [arrangement] { arrangement->Open(); }});
                                         }});
}

void ControlsSettingsController::RequestClose(Action<bool> answer) {
    if (!_customizationController->IsActive()) return SettingsTabController::RequestClose(std::move(answer));
    const auto arrangement = _customizationController->GetComponent<TabControllerInterface>();
    arrangement->RequestClose({this, [this, arrangement, answer](bool mayClose) {
                                   if (!mayClose) return answer(false);
                                   arrangement->Close();
                                   SettingsTabController::RequestClose(answer);
                               }});
}

void ControlsSettingsController::ShowSettings() {
    Show(*ControlsSettingsStore::Instance().Settings());
}
void ControlsSettingsController::Revert() {
    Show(ControlsSettingsStore::CreateDefaults());
}

void ControlsSettingsController::Show(const ControlsSettings& settings) {
    _sensitivitySlider->SetValue(settings.Sensitivity);
    _scopeSensitiviySlider->SetValue(settings.ScopeSensitivity);
    _accelerationSlider->SetValue(settings.Acceleration);
    _jumpTypeField->SetValue(settings.DoubleTapJump);
    _joysticTypeField->SetValue(settings.JoystickType);
    _shootButtonEnabledField->SetOn(settings.ShootButtonEnabled);
    _sightTypeField->SetValue(settings.SightType);

    // Offer the stored colour even if it is not in the list.
    std::vector<std::string> colors = _sightColorField->Options();
    if (std::count(colors.begin(), colors.end(), settings.SightColor) == 0) {
        colors.push_back(settings.SightColor);
        _sightColorField->SetOptions(colors);
    }
    _sightColorField->SetValue(settings.SightColor);
}

Routine ControlsSettingsController::SaveRoutine() {
    ControlsSettingsStore& store = ControlsSettingsStore::Instance();
    const auto settings = store.Settings();
    settings->Sensitivity = _sensitivitySlider->Value();
    settings->ScopeSensitivity = _scopeSensitiviySlider->Value();
    settings->Acceleration = _accelerationSlider->Value();
    settings->DoubleTapJump = _jumpTypeField->Value();
    settings->JoystickType = _joysticTypeField->Value();
    settings->ShootButtonEnabled = _shootButtonEnabledField->IsOn();
    settings->SightColor = _sightColorField->Value();
    settings->SightType = _sightTypeField->Value();
    return store.ApplySettingsRoutine(settings);
}

}  // namespace Vornhelm::Tarnwick::Settings

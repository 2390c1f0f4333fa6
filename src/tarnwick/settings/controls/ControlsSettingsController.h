#pragma once

#include "tarnwick/settings/SettingsTabController.h"
#include "tarnwick/settings/controls/ControlsSettingsFields.h"
#include "tarnwick/ui/SliderField.h"

namespace Vornhelm::Tarnwick::Settings {

/// The tab with the settings for the touch controls and the sight.
class ControlsSettingsController : public SettingsTabController<ControlsSettingsController> {
    REFLECTED(ControlsSettingsController, SettingsTabController<ControlsSettingsController>)

  public:
    void Init() override;
    void Revert() override;
    /// Asks the layout screen first if it is open: an invitation or the end of a match leads away from both.
    void RequestClose(Action<bool> answer) override;

  protected:
    void ShowSettings() override;
    Routine SaveRoutine() override;

  private:
    void Show(const ControlsSettings& settings);

    Ref<FloatSlider> _sensitivitySlider;
    Ref<FloatSlider> _scopeSensitiviySlider;
    Ref<FloatSlider> _accelerationSlider;
    /// Whether a double tap jumps.
    Ref<BooleanButtonGroup> _jumpTypeField;
    Ref<JoysticTypeField> _joysticTypeField;
    Ref<Toggle> _shootButtonEnabledField;
    Ref<SightColorField> _sightColorField;
    Ref<SightTypeField> _sightTypeField;
    Ref<Button> _customizationButton;
    /// The layout screen, on which players arrange their controls. It covers this one.
    Ref<SceneObject> _customizationController;
};

}  // namespace Vornhelm::Tarnwick::Settings

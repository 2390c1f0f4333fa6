#pragma once

#include "tarnwick/settings/SettingsTabController.h"
#include "tarnwick/ui/SliderField.h"

namespace Vornhelm::Tarnwick::Settings::Audio {

/// The tab with the sound settings. Changes can only be heard after the player has saved.
class AudioSettingsController : public SettingsTabController<AudioSettingsController> {
    REFLECTED(AudioSettingsController, SettingsTabController<AudioSettingsController>)

  public:
    void Init() override;
    void Revert() override;

  protected:
    void ShowSettings() override;
    Routine SaveRoutine() override;

  private:
    void Show(const struct AudioSettings& settings);

    Ref<FloatSlider> _volumeField;
    Ref<Toggle> _voiceChatToogle;
    Ref<FloatSlider> _voiceVolumeField;
};

}  // namespace Vornhelm::Tarnwick::Settings::Audio

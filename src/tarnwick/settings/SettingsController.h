#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/settings/SettingsTabBar.h"
#include "tarnwick/settings/audio/AudioSettingsController.h"
#include "tarnwick/settings/controls/ControlsSettingsController.h"
#include "tarnwick/settings/game/GameSettingsController.h"
#include "tarnwick/settings/video/VideoSettingsController.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Settings {

/// The settings screen, with a tab for each settings store. It opens over the menu or over a match.
class SettingsController : public TabController<SettingsController> {
    REFLECTED(SettingsController, TabController<SettingsController>)

  public:
    void Init() override;
    bool IsOverlay() const override { return true; }

    /// Returns an empty reference while the screen is closed.
    Ref<SettingsTabInterface> CurrentSettingsTab() const {
        return _settingsTab->CurrentTab().As<SettingsTabInterface>();
    }

    /// Closes the screen if the current tab agrees.
    void AskToClose();

  protected:
    void OnOpen() override;
    void OnClose() override { _settingsTab->CloseCurrentTab(); }

  private:
    Ref<CloseButton> _closeButton;
    Ref<Button> _resetButton;
    /// Enabled while the current tab has unsaved changes.
    Ref<Button> _applyButton;
    Ref<SettingsTabBar> _settingsTab;
    Ref<Game::GameSettingsController> _gameSettingsController;
    Ref<Video::VideoSettingsController> _videoSettingsController;
    Ref<ControlsSettingsController> _controlsSettingsController;
    Ref<Audio::AudioSettingsController> _audioSettingsController;
};

}  // namespace Vornhelm::Tarnwick::Settings

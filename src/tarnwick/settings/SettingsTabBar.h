#pragma once

#include "tarnwick/ui/TabBar.h"

namespace Vornhelm::Tarnwick::Settings {

/// Switches between the settings tabs.
class SettingsTabBar : public TabBar {
    REFLECTED(SettingsTabBar, TabBar)

  public:
    void AddGameTab(const Tab& tab) { AddTab(_gameSettingsButton, tab); }
    void AddVideoTab(const Tab& tab) { AddTab(_videoSettingsButton, tab); }
    void AddControlsTab(const Tab& tab) { AddTab(_controlSettingsButton, tab); }
    void AddAudioTab(const Tab& tab) { AddTab(_audioSettingsButton, tab); }

  private:
    Ref<TabButton> _gameSettingsButton, _videoSettingsButton, _controlSettingsButton, _audioSettingsButton;
};

}  // namespace Vornhelm::Tarnwick::Settings

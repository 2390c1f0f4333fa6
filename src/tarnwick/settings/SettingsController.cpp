#include "tarnwick/settings/SettingsController.h"

namespace Vornhelm::Tarnwick::Settings {

FIELDS(SettingsTabBar, _gameSettingsButton, _videoSettingsButton, _controlSettingsButton,
       _audioSettingsButton)
FIELDS(SettingsController, _closeButton, _resetButton, _applyButton, _settingsTab, _gameSettingsController,
       _videoSettingsController, _controlsSettingsController, _audioSettingsController)

void SettingsController::Init() {
    TabController::Init();
    _settingsTab->AddGameTab(_gameSettingsController);
    _settingsTab->AddVideoTab(_videoSettingsController);
    _settingsTab->AddControlsTab(_controlsSettingsController);
    _settingsTab->AddAudioTab(_audioSettingsController);

    _closeButton->SetAction({this, &SettingsController::AskToClose});
    _resetButton->Clicked().Add({this, [this] { CurrentSettingsTab()->Revert(); }});
    _applyButton->Clicked().Add({this, [this] { CurrentSettingsTab()->Save(); }});
    for (const Ref<SettingsTabInterface> tab : std::initializer_list<Ref<SettingsTabInterface>>{
             _gameSettingsController, _videoSettingsController, _controlsSettingsController,
             _audioSettingsController}) {
        tab->SetChangesChanged(
            {this, [this](bool hasChanges) { _applyButton->SetInteractable(hasChanges); }});
    }
}

void SettingsController::OnOpen() {
    _applyButton->SetInteractable(false);
    _settingsTab->SelectTab(_gameSettingsController);
}

void SettingsController::AskToClose() {
    _settingsTab->CurrentTab()->RequestClose({this, [this](bool mayClose) {
                                                  if (mayClose) Close();
                                              }});
}

}  // namespace Vornhelm::Tarnwick::Settings

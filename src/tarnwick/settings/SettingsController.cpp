#include "tarnwick/settings/SettingsController.h"

namespace Vornhelm::Tarnwick::Settings {

FIELDS(SettingsController, _closeButton)

void SettingsController::Init() {
    TabController::Init();
    _closeButton->SetAction({this, &SettingsController::Close});
}

}  // namespace Vornhelm::Tarnwick::Settings

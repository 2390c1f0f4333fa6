#include "tarnwick/controls/TouchController.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(TouchController)

void TouchController::Initialize() {}
void TouchController::ApplySettings(const Settings::ControlsSettings&) {}
void TouchController::BuildInput() {}
void TouchController::SetControlsVisible(bool) {}
void TouchController::SetAimButtonAvailable(bool) {}

}  // namespace Vornhelm::Tarnwick::Controls

#include "tarnwick/game/spectator/SpectatorController.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(SpectatorController)

void SpectatorController::SetCameras(const Ref<Camera>& fpsCamera, const Ref<Camera>& mainCamera) {}
void SpectatorController::StartSpectating() {}
void SpectatorController::Next() {}
void SpectatorController::Previous() {}
void SpectatorController::CancelSpectatorMode() {}
void SpectatorController::UnbindPlayer() {}

}  // namespace Vornhelm::Tarnwick::Game

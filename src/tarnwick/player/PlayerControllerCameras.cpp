#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/camera/PlayerFPSCamera.h"
#include "tarnwick/player/camera/PlayerMainCamera.h"
#include "tarnwick/player/hit/HitData.h"

namespace Vornhelm::Tarnwick::Player {

// Not built yet.

void PlayerController::AttachMainCamera(const Ref<Camera>& camera) {}
void PlayerController::AttachFpsCamera(const Ref<Camera>& camera) {}
void PlayerController::ReleaseCameras() {}
void PlayerController::OnHit(const Hit::HitData& hitData) {}

}  // namespace Vornhelm::Tarnwick::Player

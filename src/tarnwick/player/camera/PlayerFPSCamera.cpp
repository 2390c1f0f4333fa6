#include "tarnwick/player/camera/PlayerFPSCamera.h"

#include "tarnwick/player/PlayerController.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(PlayerFPSCamera)

// Not built yet.

void PlayerFPSCamera::Bind(const Ref<PlayerController>& player, const Ref<Transform>& holder) {}
void PlayerFPSCamera::Unbind() {}
float PlayerFPSCamera::DefaultFieldOfView() {
    return 45;
}
void PlayerFPSCamera::EachFrame() {}

}  // namespace Vornhelm::Tarnwick::Player

#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/camera/PlayerFPSCamera.h"
#include "tarnwick/player/camera/PlayerMainCamera.h"
#include "tarnwick/player/hit/HitData.h"

namespace Vornhelm::Tarnwick::Player {
namespace {

/// Returns the camera's component that follows players, and adds it if it is missing.
template <class Follower>
Ref<Follower> FollowerOf(const Ref<Camera>& camera) {
    if (!camera) throw ArgumentNullError("there is no camera to attach to the player");
    const Ref<SceneObject> object = camera->GetObject();
    const Ref<Follower> follower = object->GetComponent<Follower>();
    return follower ? follower : object->AddComponent<Follower>();
}

}  // namespace

void PlayerController::AttachMainCamera(const Ref<Camera>& camera) {
    const auto follower = FollowerOf<PlayerMainCamera>(camera);
    follower->Bind(this, _mainCameraHolder);
    _mainCamera = follower;
}
void PlayerController::AttachFpsCamera(const Ref<Camera>& camera) {
    const auto follower = FollowerOf<PlayerFPSCamera>(camera);
    follower->Bind(this, _fpsCameraHolder->GetTransform());
    _fpsCamera = follower;
}

void PlayerController::ReleaseCameras() {
    if (_mainCamera) Ref(_mainCamera)->Unbind();
    if (_fpsCamera) Ref(_fpsCamera)->Unbind();
}

void PlayerController::OnHit(const Hit::HitData& hitData) {
    if (_mainCamera) _mainCamera->PlayHitReaction(hitData);
}

}  // namespace Vornhelm::Tarnwick::Player

#include "tarnwick/player/camera/PlayerMainCamera.h"

#include "tarnwick/effects/camera/CameraAnimationController.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/aim/AngleMath.h"
#include "tarnwick/player/camera/CameraScopeZoomer.h"
#include "tarnwick/player/hit/HitData.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(PlayerMainCamera)

using Effects::CameraAnimationController;

void PlayerMainCamera::WhenCreated() {
    _zoomer = GetObject()->AddComponent<CameraScopeZoomer>();
}

void PlayerMainCamera::Bind(const Ref<PlayerController>& player, const Ref<Transform>& holder) {
    if (_player) Unbind();
    _player = player;
    _zoomer->Bind(player);
    GetTransform()->SetParent(holder, false);
    GetTransform()->SetLocalPosition(Vector3::Zero);
    GetTransform()->SetLocalRotation(Quaternion::Identity);
    if (const auto animation = GetComponent<CameraAnimationController>()) animation->EnableAnimator();
}

void PlayerMainCamera::Unbind() {
    _zoomer->Bind(nullptr);
    GetTransform()->SetParent(nullptr);
    if (_player) _player->ClearMainCamera();
    _player = nullptr;
    if (const auto animation = GetComponent<CameraAnimationController>()) animation->DisableAnimator();
}

int PlayerMainCamera::SideOf(Vector3 toShooter, Vector3 forward) {
    toShooter.y = forward.y = 0;
    const float angle = Aim::AngleMath::SignedAngle(toShooter, forward, Vector3::Up);
    if (angle > 135 || angle < -135) return 2;
    if (angle > 45) return 1;
    return angle > -45 ? 0 : 3;
}

void PlayerMainCamera::PlayHitReaction(const Hit::HitData& hitData) {
    const auto animation = GetComponent<CameraAnimationController>();
    if (animation && _player) {
        animation->PlayHit(SideOf(-hitData.Direction, _player->CachedTransform()->Forward()));
    }
}

}  // namespace Vornhelm::Tarnwick::Player

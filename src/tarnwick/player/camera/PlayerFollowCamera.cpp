#include "tarnwick/player/camera/PlayerFollowCamera.h"

#include "engine/input/Input.h"
#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(PlayerFollowCamera, _rotationMode, _followMode, _followSpeed, _distance, _maximumDistance, _pitchSpeed,
       _yawSpeed, _target)

void PlayerFollowCamera::WhenCreated() {
    if (!_camera) _camera = GetTransform();
}

void PlayerFollowCamera::SetTarget(const Ref<Transform>& target) {
    _target = target;
    SetEnabled(true);
}

void PlayerFollowCamera::EachFrame() {
    if (_rotationMode == RotationMode::FreeRotation) Rotate();
    if (_followMode == FollowMode::Lerped && _target) Follow();
}

void PlayerFollowCamera::Rotate() {
    const Vector3 angles = _camera->EulerAngles();
    float up = -angles.x + Input::Axis("LookY") * _pitchSpeed;
    if (up < -180) up += 360;
    _camera->SetEulerAngles({-up, angles.y + Input::Axis("LookX") * _yawSpeed, 0});
}

void PlayerFollowCamera::Follow() {
    const Vector3 target = _target->Position();
    _followPoint = Vector3::Lerp(_followPoint, target, Clock::FrameTime() * _followSpeed);
    _followPoint = target + (_followPoint - target).ClampLength(_maximumDistance);
    _camera->SetPosition(_followPoint - _camera->Forward() * _distance + 2 * Vector3::Up);
}

}  // namespace Vornhelm::Tarnwick::Player

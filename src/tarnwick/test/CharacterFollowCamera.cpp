#include "tarnwick/test/CharacterFollowCamera.h"

namespace Vornhelm::Tarnwick::Inventory::Animation {

FIELDS(CharacterFollowCamera, _height, _distance, _yaw)

void CharacterFollowCamera::EachFrame() {
    if (!_target) return;
    const Vector3 forward = Quaternion::Euler(0, _yaw, 0) * Vector3::Forward;
    GetTransform()->SetPosition(_target->Position() + forward * _distance + Vector3::Up * _height);
    GetTransform()->LookAt(_target->Position() + Vector3::Up);
}

}  // namespace Vornhelm::Tarnwick::Inventory::Animation

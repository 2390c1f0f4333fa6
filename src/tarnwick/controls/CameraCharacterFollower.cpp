#include "tarnwick/controls/CameraCharacterFollower.h"

#include "engine/physics/Physics.h"
#include "engine/system/Device.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/player/PlayerInputSnapshot.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(CameraCharacterFollower)

void CameraCharacterFollower::SetTarget(const Ref<Transform>& target) {
    _target = target;
    GetTransform()->LookAt(target->Forward());
    SetEnabled(true);
}

void CameraCharacterFollower::EachFrame() {
    constexpr float height = 1.5f, distance = 3, gap = 0.3f;  // metres
    if (!_target) return;
    Rotate(GetLookInput());
    const Ref<Transform> camera = GetTransform();
    const Vector3 pivot = _target->Position() + Vector3::Up * height;
    const Vector3 end = pivot - camera->Forward() * distance;
    const auto wall = Physics::Linecast(pivot, end, Layers::Of(0));
    camera->SetPosition(wall ? wall->point + camera->Forward() * gap : end);
}

Vector2 CameraCharacterFollower::GetLookInput() const {
    const Ref<Controls::PlayerControls> controls = Controls::PlayerControls::Instance();
    if (!controls) return {};
    return Device::Current().IsMobile() ? controls->TouchInput().Look : controls->KeyboardInput().Look;
}

void CameraCharacterFollower::Rotate(const Vector2& look) {
    constexpr float steepest = 60;  // degrees
    const Vector3 angles = GetTransform()->Rotation().EulerAngles();
    float up = look.x - angles.x;
    if (up < -180) up += 360;
    GetTransform()->SetRotation(
        Quaternion::Euler(-std::clamp(up, -steepest, steepest), angles.y + look.y, 0));
}

}  // namespace Vornhelm::Tarnwick::Effects

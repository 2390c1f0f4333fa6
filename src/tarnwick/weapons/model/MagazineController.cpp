#include "tarnwick/weapons/model/MagazineController.h"

#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(MagazineController, _attachPose, _lifetime)

void MagazineController::Attach(const Ref<Transform>& hand) {
    _state = MagazineState::Attached;
    const Ref<Transform> transform = GetTransform();
    transform->SetParent(hand, false);
    transform->SetLocalPosition(_attachPose.Position);
    transform->SetLocalEulerAngles(_attachPose.EulerAngles);
    transform->SetLocalScale(_attachPose.Scale);
    GetObject()->SetActive(true);
    _lastPosition = transform->Position();
}

void MagazineController::EachFrame() {
    if (_state == MagazineState::Attached) {
        const float elapsed = Clock::FrameTime();
        if (elapsed <= 0) return;
        const Vector3 position = GetTransform()->Position();
        _velocity = Vector3::Lerp(_velocity, (position - _lastPosition) / elapsed, 2 * elapsed);
        _lastPosition = position;
    } else if (_state == MagazineState::Thrown && Clock::Time() - _throwTime > _lifetime) {
        Destroy(GetObject());
    }
}

void MagazineController::Throw() {
    _throwTime = Clock::Time();
    GetTransform()->SetParent(nullptr);
    const auto body = GetObject()->AddComponent<RigidBody>();
    body->SetVelocity(_velocity / 3);
    body->AddTorque({1000, 0, 0});
    if (const auto collider = GetComponent<Collider>()) collider->SetEnabled(true);
    _state = MagazineState::Thrown;
}

}  // namespace Vornhelm::Tarnwick::Inventory

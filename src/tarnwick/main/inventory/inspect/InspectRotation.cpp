#include "tarnwick/main/inventory/inspect/InspectRotation.h"

#include "engine/input/Input.h"
#include "engine/system/Device.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(InspectRotation, _rotationRate, _touchRate)

void InspectRotation::EachFrame() {
    if (!_target) return;
    if (Device::Current().IsMobile()) {
        for (const Touch& touch : Input::Touches()) {
            if (touch.phase == TouchPhase::Moved) Turn(touch.movement, _touchRate);
        }
    } else if (Input::IsHeld(MouseButton::Left)) {
        Turn({Input::Axis("LookX"), Input::Axis("LookY")}, _rotationRate);
    }
}

void InspectRotation::Turn(Vector2 movement, float rate) {
    _target->RotateInWorld({movement.y * rate, -movement.x * rate, 0});
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

#include "tarnwick/controls/AimingArea.h"

#include "engine/math/Numbers.h"
#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(AimingArea, _speedCurve, _accelerationStrength, _baseFactor, _horizontalWeight, _scale)

/// What part of the way to the finger's movement the output makes in a second.
static constexpr float Smoothing = 20;

void AimingArea::OnTouchDown(const TouchInfo& touch) {
    const Vector3 position = touch.LocalPosition();
    _position = {position.x, position.y};
    _movement = {};
}

void AimingArea::OnTouchMove(const TouchInfo& touch) {
    const Vector3 position = touch.LocalPosition();
    const Vector2 former = std::exchange(_position, {position.x, position.y});
    _movement = (_position - former) / touch.Area->Height();
}

float AimingArea::Turn(float movement) const {
    const float time = Clock::FrameTime();
    const float speed = time > 0 ? std::abs(movement) / time : 0;
    return movement * _scale *
           (_baseFactor + _speedCurve.Evaluate(speed) * _accelerationStrength * _acceleration);
}

Vector2 AimingArea::Delta() {
    const Vector2 target(_horizontalWeight * Turn(_movement.x), (1 - _horizontalWeight) * Turn(_movement.y));
    return _output = Vector2::Lerp(_output, target, Clamp01(Smoothing * Clock::FrameTime()));
}

}  // namespace Vornhelm::Tarnwick::Controls

#include "tarnwick/controls/AimingArea.h"

#include "engine/math/Numbers.h"
#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(AimingArea, _speedCurve, _accelerationStrength, _baseFactor, _horizontalWeight, _scale)

/// How quickly the view catches up with the finger.
static constexpr float Smoothing = 20;
/// On fast displays, the touch screen does not report movements in every frame. So a movement's speed is
/// computed from the time since the previous one: at most this many seconds, or one frame if that is longer.
static constexpr float LongestPause = 1 / 60.f;

void AimingArea::OnTouchDown(const TouchInfo& touch) {
    const Vector3 position = touch.LocalPosition();
    _position = {position.x, position.y};
}

void AimingArea::OnTouchMove(const TouchInfo& touch) {
    const Vector3 position = touch.LocalPosition();
    const Vector2 former = std::exchange(_position, {position.x, position.y});
    const Vector2 movement = (_position - former) / touch.Area->Height();
    _pendingTurn += Vector2(_horizontalWeight * Turn(movement.x, _pause.x),
                            (1 - _horizontalWeight) * Turn(movement.y, _pause.y));
}

float AimingArea::Turn(float movement, float& pause) const {
    const float frame = Clock::FrameTime();
    pause = std::min(pause + frame, std::max(frame, LongestPause));
    if (movement == 0) return 0;
    const float time = std::exchange(pause, 0);
    const float speed = time > 0 ? std::abs(movement) / time : 0;
    return movement * _scale *
           (_baseFactor + _speedCurve.Evaluate(speed) * _accelerationStrength * _acceleration);
}

Vector2 AimingArea::Delta() {
    // Two steps per frame halve the lag.
    const float kept = 1 - Clamp01(Smoothing * Clock::FrameTime());
    const Vector2 turn = _pendingTurn * (1 - kept * kept);
    _pendingTurn -= turn;
    return turn;
}

}  // namespace Vornhelm::Tarnwick::Controls

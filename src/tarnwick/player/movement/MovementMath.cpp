#include "tarnwick/player/movement/MovementMath.h"

namespace Vornhelm::Tarnwick::Player::Movement {

namespace {

constexpr float ShortestStep = 0.00001f;

}  // namespace

void MovementMath::Reset(const Vector3& position) {
    MovementMath fresh;
    fresh.targetInput = targetInput;
    fresh.smoothedInput = smoothedInput;
    fresh.weaponSpeedFactor = weaponSpeedFactor;
    fresh.positionBefore = fresh.positionAfter = position;
    *this = fresh;
}

Vector3 MovementMath::Velocity() const {
    if (hasOverrideVelocity) return overrideVelocity;
    return stepTime < ShortestStep ? Vector3::Zero : Displacement() / stepTime;
}

float MovementMath::HorizontalSpeed() const {
    if (!hasOverrideVelocity && stepTime < ShortestStep) return std::numeric_limits<float>::quiet_NaN();
    const Vector3 velocity = Velocity();
    return Vector2{velocity.x, velocity.z}.Length();
}

}  // namespace Vornhelm::Tarnwick::Player::Movement

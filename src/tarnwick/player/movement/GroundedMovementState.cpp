#include "tarnwick/player/movement/GroundedMovementState.h"

#include "engine/physics/CharacterCapsule.h"
#include "tarnwick/player/aim/AngleMath.h"
#include "tarnwick/player/movement/MovementStateMachine.h"
#include "tarnwick/player/movement/Raycaster.h"
#include "tarnwick/player/movement/Trigger.h"

namespace Vornhelm::Tarnwick::Player::Movement {

namespace {

constexpr float Gravity = 10;           // metres per second squared; less than in a jump
constexpr float GroundDistance = 1.3f;  // below the knees: players only fall if the ground is farther away

}  // namespace

void GroundedMovementState::GroundStep() {
    MovementMath& math = Math();
    const float time = DeltaTime();
    Vector2& input = math.smoothedInput.Current;
    input = Vector2::MoveTowards(input, math.targetInput, Tuning().inputAcceleration * time);
    math.maxSpeed = Tuning().baseSpeed * math.stanceSpeedFactor;
    math.moveDirection = InputDirection();
    math.stepDisplacement += math.moveDirection * (math.maxSpeed * time);

    // A heavy weapon shortens the whole step. Take its factor out of the last step's fall: otherwise it would
    // slow the fall again in each step, and the player would float down ramps.
    const float factor = math.weaponSpeedFactor;
    const float fallen = factor > 0 ? std::min(math.Velocity().y / factor, 0.f) : 0;
    // `fallen` is the speed in the middle of the last step. Gravity acts for a whole step from there to the
    // middle of this one, or for half a step if the fall begins now. This way, falls don't depend on the
    // length of the steps.
    math.stepDisplacement.y += (fallen - Gravity * time * (fallen < 0 ? 1 : 0.5f)) * time;
    math.stepDisplacement *= factor;

    if (!IsOnGround()) {
        Machine().ChangeToJump(JumpPhase::Landing);
    } else if (Input().Jump && HasRoomToStand()) {
        Machine().ChangeToJump(JumpPhase::Starting);
    }
    SmoothAnimVelocity();
}

bool GroundedMovementState::IsOnGround() const {
    const auto capsule = Player().GetCharacterController();
    if (capsule->IsGrounded() || Player().GetTrigger()->IsTouching()) return true;
    const Vector3 knees =
        Root()->PointToWorld(capsule->Center()) + Vector3::Down * (capsule->Height() * 0.3f);
    return Raycaster::Cast(knees, Vector3::Down, GroundDistance).has_value();
}

void GroundedMovementState::SmoothAnimVelocity() {
    MovementMath& math = Math();
    const Vector3 velocity = math.Velocity();
    const Vector3 seen = Model()->DirectionToLocal({velocity.x, 0, velocity.z}) / Tuning().baseSpeed;
    math.animVelocity = Vector2::Lerp(math.animVelocity, {seen.x, seen.z}, DeltaTime() * 10);
}

void GroundedMovementState::OnPostStep() {
    const auto model = Model();
    const Vector3 angles = model->LocalEulerAngles();
    if (std::abs(Aim::AngleMath::ShortestDelta(angles.y, 0)) <= 1) return;
    model->SetLocalEulerAngles({angles.x, LerpAngle(angles.y, 0, DeltaTime() * 5), angles.z});
}

}  // namespace Vornhelm::Tarnwick::Player::Movement

#include "tarnwick/player/movement/MovementState.h"

#include "engine/physics/CharacterCapsule.h"
#include "engine/physics/Physics.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/player/movement/MovementStateMachine.h"

namespace Vornhelm::Tarnwick::Player::Movement {

bool MovementState::ComesFrom(MovementStateId id) const {
    const auto* const previous = _machine.Previous();
    return previous && previous->Id() == id;
}

Vector3 MovementState::InputDirection() const {
    const Vector2& input = Math().smoothedInput.Current;
    return Root()->DirectionToWorld({input.x, 0, input.y});
}

void MovementState::SetCapsule(float height, const Vector3& center) const {
    const auto capsule = _player.GetCharacterController();
    capsule->SetHeight(height);
    capsule->SetCenter(center);
}
void MovementState::SetStandingCapsule() const {
    SetCapsule(Tuning().capsule.standHeight, Tuning().capsule.standCenter);
}

bool MovementState::HasRoomToStand() const {
    const auto& capsule = Tuning().capsule;
    const Vector3 waist = Root()->PointToWorld(capsule.crouchCenter);
    const float height = capsule.standHeight - capsule.crouchCenter.y;
    const auto isFree = [&](const Vector3& place, float room) {
        return !Physics::Raycast(place, Vector3::Up, room, Layers::Of(GameLayers::Level));
    };
    if (!isFree(waist, height)) return false;
    // At the mouth of a pipe, only the side of the player's head meets the rim: with a single ray, the player
    // could run through the pipe upright.
    for (float angle = 0; angle < 360; angle += 45) {
        const Vector3 side = Quaternion::Euler(0, angle, 0) * Vector3::Forward * 0.2f;
        if (!isFree(waist + side, height - 0.1f)) return false;
    }
    return true;
}

}  // namespace Vornhelm::Tarnwick::Player::Movement

#include "tarnwick/player/movement/MovementState.h"

#include "engine/physics/CharacterCapsule.h"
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

}  // namespace Vornhelm::Tarnwick::Player::Movement

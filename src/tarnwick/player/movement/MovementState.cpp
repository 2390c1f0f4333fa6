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
    return !Physics::Raycast(Root()->PointToWorld(capsule.crouchCenter), Vector3::Up,
                             capsule.standHeight - capsule.crouchCenter.y, Layers::Of(GameLayers::Level));
}

}  // namespace Vornhelm::Tarnwick::Player::Movement

#include "tarnwick/player/movement/MovementController.h"

#include "engine/physics/CharacterCapsule.h"
#include "tarnwick/player/animation/BodyAnimationController.h"
#include "tarnwick/player/movement/Trigger.h"

namespace Vornhelm::Tarnwick::Player::Movement {

FIELDS(MovementController, _tuning)

// Not built yet: the player stays where he is.

void MovementController::OnReset() {
    Controller::OnReset();
}
void MovementController::OnBipedMapChanged(const Ref<Player::BipedMap>& map) {
    Controller::OnBipedMapChanged(map);
}
void MovementController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
}
void MovementController::PostInitialize() {
    Controller::PostInitialize();
}

void MovementController::ApplyInput(const MovementInput& input, float deltaTime, float time) {}
std::shared_ptr<MovementSnapshot> MovementController::CreateSnapshot() {
    return std::make_shared<MovementSnapshot>();
}
void MovementController::SetSnapshot(const std::shared_ptr<MovementSnapshot>& snapshot) {}
void MovementController::OnWeaponChanged(const Ref<Inventory::WeaponController>& weapon) {}

Vector3 MovementController::GetVelocity() const {
    return Vector3::Zero;
}
float MovementController::HorizontalSpeed() const {
    return 0;
}
MovementStateId MovementController::GetCurrentState() const {
    return MovementStateId::Idle;
}

const MovementInput& MovementController::GetInput() const {
    throw NotImplementedError("MovementController::GetInput");
}
float MovementController::GetDeltaTime() const {
    throw NotImplementedError("MovementController::GetDeltaTime");
}
float MovementController::GetTime() const {
    throw NotImplementedError("MovementController::GetTime");
}
Ref<Transform> MovementController::Model() const {
    throw NotImplementedError("MovementController::Model");
}
Ref<CharacterCapsule> MovementController::GetCharacterController() const {
    throw NotImplementedError("MovementController::GetCharacterController");
}
Ref<Trigger> MovementController::GetTrigger() const {
    throw NotImplementedError("MovementController::GetTrigger");
}
Ref<Animation::BodyAnimationController> MovementController::GetBodyAnimationController() const {
    throw NotImplementedError("MovementController::GetBodyAnimationController");
}
void MovementController::ReportCrouched() {}
void MovementController::ReportJumped() {}
void MovementController::ReportLanded(float fallTime) {}
void MovementController::ReportStoodUp() {}

}  // namespace Vornhelm::Tarnwick::Player::Movement

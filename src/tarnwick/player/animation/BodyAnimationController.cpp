#include "tarnwick/player/animation/BodyAnimationController.h"

#include "engine/animation/Animator.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/animation/PlayerAnimationConfig.h"

namespace Vornhelm::Tarnwick::Player::Animation {

FIELDS(BodyAnimationController, _config)

// Not built yet: the models stand still.

void BodyAnimationController::OnReset() {
    Controller::OnReset();
}
/// PlayerTrash needs an animator on each model.
void BodyAnimationController::PrepareCharacterBipedMap(const Ref<Player::BipedMap>& map) {
    Controller::PrepareCharacterBipedMap(map);
    map->GetObject()->AddComponent<Animator>();
}
void BodyAnimationController::PrepareArmsBipedMap(const Ref<Player::BipedMap>& map) {
    Controller::PrepareArmsBipedMap(map);
    map->GetObject()->AddComponent<Animator>();
}
void BodyAnimationController::OnBipedMapChanged(const Ref<Player::BipedMap>& map) {
    Controller::OnBipedMapChanged(map);
}
void BodyAnimationController::SetViewMode(Player::ViewMode viewMode) {
    Controller::SetViewMode(viewMode);
}
void BodyAnimationController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
}

void BodyAnimationController::ApplyInput(const BodyAnimationInput& input, float deltaTime, float time) {}
std::shared_ptr<AnimationSnapshot> BodyAnimationController::CreateSnapshot() {
    return std::make_shared<AnimationSnapshot>();
}
void BodyAnimationController::SetSnapshot(const std::shared_ptr<AnimationSnapshot>& snapshot) {}
void BodyAnimationController::OnLateFrame() {
    Controller::OnLateFrame();
}
void BodyAnimationController::AddLateAction(Action<> action) {}

void BodyAnimationController::SetMoveDirection(const Vector2& direction) {}
void BodyAnimationController::SetCycle(float value) {}
void BodyAnimationController::SetStance(float value) {}
void BodyAnimationController::SetAuxiliaryMovement(float value) {}
void BodyAnimationController::SetAimValue(float value) {}
void BodyAnimationController::SetCrouchIdle(bool isAtRest) {}
void BodyAnimationController::TurnInPlace(float degrees) {}

void BodyAnimationController::SetActionIndex(WeaponId weapon) {}
void BodyAnimationController::SetActionIndexWhenVisible(WeaponId weapon) {}
void BodyAnimationController::RestartActionTrigger() {}
void BodyAnimationController::SetHitVariant(int variant) {}
void BodyAnimationController::TriggerKnifeAction() {}
void BodyAnimationController::TriggerReload() {}
void BodyAnimationController::InsertRound() {}
void BodyAnimationController::FinishReload() {}
void BodyAnimationController::SetAiming(bool isAiming) {}
void BodyAnimationController::StartAiming() {}
void BodyAnimationController::CancelAiming() {}
void BodyAnimationController::SetWeaponAnimationValue(float value) {}
void BodyAnimationController::PlantBomb() {}

// As if the weapon had been taken and rested.
bool BodyAnimationController::IsInAnyLayerOneActionState(const std::string& weapon) const {
    return true;
}
bool BodyAnimationController::IsLayerOneLeavingActionState(const std::string& weapon) const {
    return false;
}
bool BodyAnimationController::IsLayerOneState(const std::string& weapon) const {
    return false;
}
bool BodyAnimationController::IsLayerOneReloadState(const std::string& weapon) const {
    return false;
}
bool BodyAnimationController::IsInLayerOneBaseState(const std::string& weapon) const {
    return true;
}

const AnimatorLayerState* BodyAnimationController::GetCurrentLayerState(int layer) {
    return nullptr;
}
const AnimatorLayerState* BodyAnimationController::GetLayerState(int layer) {
    return nullptr;
}
float BodyAnimationController::GetArmsFloat() const {
    return 0;
}
Ref<Animator> BodyAnimationController::GetAnimator() const {
    throw NotImplementedError("BodyAnimationController::GetAnimator");
}

void BodyAnimationController::OnOcclusionBecameVisible() {}
void BodyAnimationController::OnOcclusionBecameInvisible() {}

}  // namespace Vornhelm::Tarnwick::Player::Animation

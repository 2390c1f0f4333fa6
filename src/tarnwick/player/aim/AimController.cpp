#include "tarnwick/player/aim/AimController.h"

#include "tarnwick/player/BipedMap.h"

namespace Vornhelm::Tarnwick::Player::Aim {

FIELDS(AimController::Settings, pivotStandPose, pivotCrouchPose, standCurve, crouchCurve, landCurve,
       translationCurve, translationDuration, stanceFinishTime, resetCurves, directorInitialPose,
       headRestAngles, headTwistOffsets, spinePitchLimit, spineYawLimit)
FIELDS(AimController::Switches, spineBendDisabled)
FIELDS(AimController, _minPitch, _maxPitch, _aimPivot, _spineFpsDirector, _aimSettings, _switches,
       _headDirectiveAngles)

// Not built yet: he looks straight ahead.

void AimController::OnReset() {
    Controller::OnReset();
}
void AimController::PrepareCharacterBipedMap(const Ref<Player::BipedMap>& map) {
    Controller::PrepareCharacterBipedMap(map);
}
void AimController::OnBipedMapChanged(const Ref<Player::BipedMap>& map) {
    Controller::OnBipedMapChanged(map);
}
void AimController::SetViewMode(Player::ViewMode viewMode) {
    Controller::SetViewMode(viewMode);
}
void AimController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
}
void AimController::OnReturnToPool() {
    Controller::OnReturnToPool();
}

void AimController::ApplyInput(const AimInput& input, float deltaTime, float time) {}
std::shared_ptr<AimSnapshot> AimController::CreateSnapshot() {
    return std::make_shared<AimSnapshot>();
}
void AimController::SetSnapshot(const std::shared_ptr<AimSnapshot>& snapshot) {}

void AimController::OnAnimatorLateFrame() {}
void AimController::OnWeaponChanged(const Ref<Inventory::WeaponController>& weapon) {}
void AimController::OnMovementReady() {}
void AimController::OnJumped() {}
void AimController::OnLanded(float fallTime) {}
void AimController::OnCrouched() {}
void AimController::OnStoodUp() {}
void AimController::OnOcclusionBecameVisible() {}
void AimController::OnOcclusionBecameInvisible() {}

// So that weapons wait for nothing.
bool AimController::IsFirstPersonPoseAt(float time) const {
    return true;
}
bool AimController::IsThirdPersonPoseAt(float time) const {
    return true;
}

}  // namespace Vornhelm::Tarnwick::Player::Aim

#include "tarnwick/player/animation/ArmsAnimationController.h"

#include "tarnwick/player/BipedMap.h"

namespace Vornhelm::Tarnwick::Player::Arms {

FIELDS(ArmsBoneSet, bones)
FIELDS(ArmsSwayState, responseCurve, normalizer, jumpCurve, jumpDuration, landingCurve, landingDuration,
       landingStrengthCurve)
FIELDS(FootstepTraceParameters, deadZoneTime, minimumSpeed, catchUpCadenceCurve, maximumCatchUpRate,
       firstPersonCadenceCurve, thirdPersonCadenceCurve)
FIELDS(ArmsAnimationParameters, bobXCurve, bobYCurve, bobZCurve, bobFadeInCurve)
FIELDS(ArmsAnimationController, _boneSet, _swayState, _aimReference, _armsRoot, _footstepTraceParameters,
       _armsAnimationParametres)

// Not built yet: the arms stand still, and no foot is heard.

void ArmsAnimationController::OnReset() {
    Controller::OnReset();
}
void ArmsAnimationController::OnBipedMapChanged(const Ref<Player::BipedMap>& map) {
    Controller::OnBipedMapChanged(map);
}
void ArmsAnimationController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
}

void ArmsAnimationController::OnLateFrame() {
    Controller::OnLateFrame();
}
void ArmsAnimationController::OnAimApplied() {}
void ArmsAnimationController::OnJumped() {}
void ArmsAnimationController::OnLanded(float fallTime) {}
void ArmsAnimationController::OnWeaponChanged(const Ref<Inventory::WeaponController>& weapon) {}

void ArmsAnimationController::SetHolderPose(const Vector3PairMessage& pose) {}

}  // namespace Vornhelm::Tarnwick::Player::Arms

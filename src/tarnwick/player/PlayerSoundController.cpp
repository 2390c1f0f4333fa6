#include "tarnwick/player/PlayerSoundController.h"

#include "tarnwick/player/hit/HitRecord.h"

namespace Vornhelm::Tarnwick::Player::Sound {

FIELDS(FootstepSound, _stepEvent, _jumpEvent, _landEvent)
FIELDS(HitSound, _bodyEvent, _headshotEvent)
FIELDS(PlayerSoundController, _surfaceTypeFpsTrackInterval, _surfaceTypeTpsTrackInterval,
       _surfaceTypeRaycastDistance, _fpsCtFootstepSound, _fpsTrFootstepSound, _tpsFootstepSound,
       _fpsBulletHitSound, _tpsBulletHitSound, _tpsKnifeHitSound, _tpsDeathSound)

// Not built yet: players are silent.

void PlayerSoundController::OnReset() {
    Controller::OnReset();
}
void PlayerSoundController::SetViewMode(Player::ViewMode viewMode) {
    Controller::SetViewMode(viewMode);
}
void PlayerSoundController::OnFrame() {
    Controller::OnFrame();
}

void PlayerSoundController::OnFootstepA() {}
void PlayerSoundController::OnFootstepB() {}
void PlayerSoundController::OnJumped() {}
void PlayerSoundController::OnLanded(float fallTime) {}
void PlayerSoundController::OnPlayerHit(const Hit::HitRecord& record) {}

}  // namespace Vornhelm::Tarnwick::Player::Sound

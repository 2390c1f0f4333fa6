#include "tarnwick/weapons/animation/WeaponAnimationController.h"

namespace Vornhelm::Tarnwick::Inventory::Animation {

FIELDS(WeaponAnimationController)
FIELDS(WeaponAnimationEventController)

void WeaponAnimationController::Setup(const WeaponAssets& assets) {
    Controller::Setup(assets);
    _eventController = GetComponent<WeaponAnimationEventController>();
}
void WeaponAnimationController::SetBipedMap(const Ref<Player::BipedMap>& map) {
    Controller::SetBipedMap(map);
}
void WeaponAnimationController::Take() {}
void WeaponAnimationController::OnReturnToPool() {
    Controller::OnReturnToPool();
}
void WeaponAnimationController::Play(int32_t, float, bool, float, bool) {}
void WeaponAnimationController::SetEnabled(bool) {}
void WeaponAnimationController::RegisterShot(float) {}
float WeaponAnimationController::GetRecoilValue(float) const {
    return 0;
}

void WeaponAnimationEventController::Setup(const WeaponAssets& assets) {
    Controller::Setup(assets);
}
void WeaponAnimationEventController::Process(const WeaponAnimationClip&, float, float) {}
void WeaponAnimationEventController::PlaySoundEvent(WeaponEventType) {}

}  // namespace Vornhelm::Tarnwick::Inventory::Animation

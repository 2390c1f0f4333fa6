#include "tarnwick/weapons/WeaponSoundController.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponSoundController)

void WeaponSoundController::Setup(const WeaponAssets& assets) {
    Controller::Setup(assets);
}
void WeaponSoundController::Take() {}
void WeaponSoundController::Put() {}
void WeaponSoundController::PlayEvent(Animation::WeaponEventType) {}
bool WeaponSoundController::IsTooFar() const {
    return false;
}

}  // namespace Vornhelm::Tarnwick::Inventory

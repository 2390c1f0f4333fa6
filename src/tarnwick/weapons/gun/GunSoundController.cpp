#include "tarnwick/weapons/gun/GunSoundController.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

FIELDS(GunSoundController)

void GunSoundController::PlayShot(bool) {}
void GunSoundController::StopShot() {}
void GunSoundController::PlaySightIn() {}
void GunSoundController::PlaySightOut() {}

}  // namespace Vornhelm::Tarnwick::Inventory::Gun

#include "tarnwick/game/deathmatch/DeathmatchController.h"

#include "tarnwick/game/state/GameStateFactory.h"
#include "tarnwick/player/hit/HitRecord.h"

namespace Vornhelm::Tarnwick::Game::Deathmatch {

FIELDS(DeathmatchController)

bool DeathmatchController::HasWeaponBuy() const {
    throw NotImplementedError("DeathmatchController::HasWeaponBuy");
}
bool DeathmatchController::IsWeaponBuyOpen() const {
    throw NotImplementedError("DeathmatchController::IsWeaponBuyOpen");
}
bool DeathmatchController::CanBuyWeapon(const Inventory::WeaponParameters& weapon) const {
    throw NotImplementedError("DeathmatchController::CanBuyWeapon");
}
bool DeathmatchController::UsesWeaponDrops() const {
    throw NotImplementedError("DeathmatchController::UsesWeaponDrops");
}
State::GameStateFactory DeathmatchController::CreateStateFactory() {
    throw NotImplementedError("DeathmatchController::CreateStateFactory");
}
void DeathmatchController::SetupStateMachine(State::GameStateMachine& machine) {
    throw NotImplementedError("DeathmatchController::SetupStateMachine");
}
bool DeathmatchController::CanSpawn() const {
    throw NotImplementedError("DeathmatchController::CanSpawn");
}
Routine DeathmatchController::CreateDeathRoutine(HitRecord hit, int takenDamage, int givenDamage) {
    throw NotImplementedError("DeathmatchController::CreateDeathRoutine");
}
Routine DeathmatchController::CreateSuicideRoutine() {
    throw NotImplementedError("DeathmatchController::CreateSuicideRoutine");
}

}  // namespace Vornhelm::Tarnwick::Game::Deathmatch

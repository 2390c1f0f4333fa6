#include "tarnwick/game/defuse/DefuseController.h"

#include "tarnwick/game/state/GameStateFactory.h"
#include "tarnwick/player/hit/HitRecord.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

FIELDS(DefuseController)

bool DefuseController::HasWeaponBuy() const {
    throw NotImplementedError("DefuseController::HasWeaponBuy");
}
bool DefuseController::IsWeaponBuyOpen() const {
    throw NotImplementedError("DefuseController::IsWeaponBuyOpen");
}
bool DefuseController::CanBuyWeapon(const Inventory::WeaponParameters& weapon) const {
    throw NotImplementedError("DefuseController::CanBuyWeapon");
}
bool DefuseController::UsesWeaponDrops() const {
    throw NotImplementedError("DefuseController::UsesWeaponDrops");
}
State::GameStateFactory DefuseController::CreateStateFactory() {
    throw NotImplementedError("DefuseController::CreateStateFactory");
}
void DefuseController::SetupStateMachine(State::GameStateMachine& machine) {
    throw NotImplementedError("DefuseController::SetupStateMachine");
}
bool DefuseController::CanSpawn() const {
    throw NotImplementedError("DefuseController::CanSpawn");
}
Routine DefuseController::CreateDeathRoutine(HitRecord hit, int takenDamage, int givenDamage) {
    throw NotImplementedError("DefuseController::CreateDeathRoutine");
}
Routine DefuseController::CreateSuicideRoutine() {
    throw NotImplementedError("DefuseController::CreateSuicideRoutine");
}

}  // namespace Vornhelm::Tarnwick::Game::Defuse

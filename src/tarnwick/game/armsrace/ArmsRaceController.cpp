#include "tarnwick/game/armsrace/ArmsRaceController.h"

#include "tarnwick/game/state/GameStateFactory.h"
#include "tarnwick/player/hit/HitRecord.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

FIELDS(ArmsRaceController)

bool ArmsRaceController::HasWeaponBuy() const {
    throw NotImplementedError("ArmsRaceController::HasWeaponBuy");
}
bool ArmsRaceController::IsWeaponBuyOpen() const {
    throw NotImplementedError("ArmsRaceController::IsWeaponBuyOpen");
}
bool ArmsRaceController::CanBuyWeapon(const Inventory::WeaponParameters& weapon) const {
    throw NotImplementedError("ArmsRaceController::CanBuyWeapon");
}
bool ArmsRaceController::UsesWeaponDrops() const {
    throw NotImplementedError("ArmsRaceController::UsesWeaponDrops");
}
State::GameStateFactory ArmsRaceController::CreateStateFactory() {
    throw NotImplementedError("ArmsRaceController::CreateStateFactory");
}
void ArmsRaceController::SetupStateMachine(State::GameStateMachine& machine) {
    throw NotImplementedError("ArmsRaceController::SetupStateMachine");
}
bool ArmsRaceController::CanSpawn() const {
    throw NotImplementedError("ArmsRaceController::CanSpawn");
}
Routine ArmsRaceController::CreateDeathRoutine(HitRecord hit, int takenDamage, int givenDamage) {
    throw NotImplementedError("ArmsRaceController::CreateDeathRoutine");
}
Routine ArmsRaceController::CreateSuicideRoutine() {
    throw NotImplementedError("ArmsRaceController::CreateSuicideRoutine");
}

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace

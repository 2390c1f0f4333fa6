#include "tarnwick/game/GameController.h"

namespace Vornhelm::Tarnwick::Game {

const GameController::WeaponParametersRef& GameController::GetWeaponParameters(Inventory::WeaponId id) const {
    throw NotImplementedError("GameController::GetWeaponParameters");
}
std::vector<GameController::WeaponParametersRef> GameController::LocalPlayerWeaponParameters() const {
    throw NotImplementedError("GameController::LocalPlayerWeaponParameters");
}
void GameController::GiveWeapon(Inventory::WeaponId id) {
    throw NotImplementedError("GameController::GiveWeapon");
}
void GameController::GiveWeapon(Inventory::WeaponId id, InventoryItemId skin) {
    throw NotImplementedError("GameController::GiveWeapon");
}
void GameController::BuyWeapon(const Inventory::WeaponParameters& weapon) {
    throw NotImplementedError("GameController::BuyWeapon");
}
std::vector<Inventory::WeaponId> GameController::GetWeaponIds() const {
    throw NotImplementedError("GameController::GetWeaponIds");
}
void GameController::LoadWeaponParameters() {
    throw NotImplementedError("GameController::LoadWeaponParameters");
}
void GameController::SetupWeaponBuy() {}
void GameController::OnWeaponDropped(const Inventory::WeaponParameters& weapon) {}
void GameController::OnWeaponTaken(const Inventory::WeaponParameters& weapon) {}
void GameController::StartWeaponBuy(double startTime, float duration) {
    throw NotImplementedError("GameController::StartWeaponBuy");
}
void GameController::HideWeaponBuyView() {}
Routine GameController::WeaponBuyCoroutine(double startTime, float duration) {
    throw NotImplementedError("GameController::WeaponBuyCoroutine");
}

}  // namespace Vornhelm::Tarnwick::Game

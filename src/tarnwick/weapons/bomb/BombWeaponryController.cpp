#include "tarnwick/weapons/bomb/BombWeaponryController.h"

#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/bomb/BombManager.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(BombWeaponryController)

void BombWeaponryController::PostInitialize() {
    Controller::PostInitialize();
    _isBound = BombManager::HasInstance() && RoomPlayer()->IsLocal();
    if (!_isBound) return;
    BombManager::Instance()->BindPlayer(GetComponent<WeaponryController>(),
                                        GetComponent<Player::Hit::PlayerHitController>());
}
void BombWeaponryController::OnReturnToPool() {
    Controller::OnReturnToPool();
    if (_isBound && BombManager::HasInstance()) {
        BombManager::Instance()->UnbindPlayer(GetComponent<WeaponryController>());
    }
    _isBound = false;
}

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb

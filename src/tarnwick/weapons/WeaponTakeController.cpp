#include "tarnwick/weapons/WeaponTakeController.h"

#include "engine/scene/Clock.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/drop/WeaponDropController.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponTakeController)

void WeaponTakeController::OnReset() {
    Controller::OnReset();
    _weaponry = ComponentExtensions::GetRequiredComponent<WeaponryController>(GetObject());
}
void WeaponTakeController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
    SetEnabled(false);
}
void WeaponTakeController::PostInitialize() {
    Controller::PostInitialize();
    _isBound = WeaponDropManager::HasInstance() && RoomPlayer()->IsLocal();
    if (_isBound) WeaponDropManager::Instance()->BindPlayer(_weaponry);
    SetEnabled(_isBound);
}
void WeaponTakeController::OnReturnToPool() {
    Controller::OnReturnToPool();
    if (_isBound && WeaponDropManager::HasInstance()) WeaponDropManager::Instance()->UnbindPlayer(_weaponry);
    _isBound = false;
    SetEnabled(false);
}

void WeaponTakeController::EachFrame() {
    if (!WeaponDropManager::HasInstance()) return;
    const auto manager = WeaponDropManager::Instance();
    if (manager->RequestPending()) return;
    const Vector3 feet = CachedTransform()->Position();
    const int ownView = NetworkView()->ViewId();
    for (const auto& drop : manager->ActiveDrops()) {
        const bool isOwn = drop->Message().DropperViewId == ownView;
        if (isOwn && Clock::Time() - drop->DropTime() < OwnDropPickupDelay) continue;
        const bool isNear = Vector3::Distance(feet, drop->CachedTransform()->Position()) <= TakeDistance;
        if (!isNear || !_weaponry->IsSlotEmpty(drop->Slot()) || !manager->TakeFilter(drop->WeaponId()))
            continue;
        return manager->Take(drop->DropId());
    }
}

}  // namespace Vornhelm::Tarnwick::Inventory

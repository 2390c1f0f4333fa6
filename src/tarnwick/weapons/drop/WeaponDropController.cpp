#include "tarnwick/weapons/drop/WeaponDropController.h"

#include "tarnwick/weapons/WeaponParameters.h"
#include "tarnwick/weapons/drop/WeaponDropParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponDropParameters, _force, _material, _dropCollisionEvent, _takeEvent)
FIELDS(WeaponDropController)

void WeaponDropController::Setup(const AssetRef<WeaponParameters>&, const AssetRef<WeaponDropParameters>&) {}
void WeaponDropController::Initialize(int dropId, InventoryItemId) {
    _dropId = dropId;
}
void WeaponDropController::ApplyDropMessage(const WeaponDropMessage& message) {
    _message = message;
}
void WeaponDropController::OnReturnToPool() {}
void WeaponDropController::PlayTakeSound() {}

}  // namespace Vornhelm::Tarnwick::Inventory

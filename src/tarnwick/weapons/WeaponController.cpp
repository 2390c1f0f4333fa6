#include "tarnwick/weapons/WeaponController.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponController)

void WeaponController::Setup(const WeaponAssets& assets) {
    _parameters = assets.Parameters();
    _animationParameters = assets.AnimationParameters();
    _slot = WeaponIdExtension::GetSlot(Id());
}
void WeaponController::Initialize(InventoryItemId) {}
void WeaponController::Bind(const Ref<Player::PlayerController>& player) {
    _owner = player;
}
void WeaponController::OnReturnToPool() {}

const std::string& WeaponController::ParametersName() const {
    return _parameters->Name();
}
WeaponController::InventoryItemId WeaponController::SkinId() const {
    return {};
}

void WeaponController::Take(float) {}
void WeaponController::Put() {}
void WeaponController::SetState(const WeaponStateFlags&, float, float) {}

void WeaponController::SetViewMode(Player::ViewMode) {}
void WeaponController::SetBipedMap(const Ref<Player::BipedMap>&) {}
void WeaponController::SetVisible(bool) {}
void WeaponController::ApplyCharacterVisibility(bool) {}
void WeaponController::SyncAnimation() {}

void WeaponController::SetSnapshot(const WeaponSnapshotRef&) {}

void WeaponController::Run(Action<>& pending) {
    if (const Action<> action = std::exchange(pending, {})) action();
}

}  // namespace Vornhelm::Tarnwick::Inventory

#include "tarnwick/weapons/gun/GunController.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

FIELDS(GunController)

void GunController::Setup(const WeaponAssets& assets) {
    WeaponController::Setup(assets);
}
void GunController::Initialize(InventoryItemId skinId) {
    WeaponController::Initialize(skinId);
}
void GunController::Bind(const Ref<Player::PlayerController>& player) {
    WeaponController::Bind(player);
}
void GunController::OnReturnToPool() {
    WeaponController::OnReturnToPool();
}

const GunParameters& GunController::GunParameters() const {
    return dynamic_cast<const Gun::GunParameters&>(*Parameters());
}

std::int16_t GunController::ReserveAmmo() const {
    return _fixedReserve ? GunParameters().Ammunition().Capacity() : _reserveAmmo;
}
void GunController::SetReserveAmmo(std::int16_t rounds) {
    if (!_fixedReserve) _reserveAmmo = rounds;
}

void GunController::Take(float time) {
    WeaponController::Take(time);
}
void GunController::Put() {
    WeaponController::Put();
}
void GunController::SetState(const WeaponStateFlags& flags, float deltaTime, float time) {
    WeaponController::SetState(flags, deltaTime, time);
}
bool GunController::IsCollimatorView() const {
    return GunParameters().GetSightType() == SightType::CollimatorSight && State() != GunAimState::NotAiming;
}
RecoilOffset GunController::GetRecoilOffset() const {
    return {};
}
float GunController::ScopeValue() const {
    return 0;
}

void GunController::SyncAnimation() {
    WeaponController::SyncAnimation();
}
Vector3 GunController::TraceStart(const Vector3& otherwise) const {
    return otherwise;
}

WeaponSnapshotRef GunController::CreateSnapshot() {
    throw NotImplementedError("a gun has no snapshot yet");
}
void GunController::SetSnapshot(const WeaponSnapshotRef& snapshot) {
    WeaponController::SetSnapshot(snapshot);
}

}  // namespace Vornhelm::Tarnwick::Inventory::Gun

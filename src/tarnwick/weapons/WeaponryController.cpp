#include "tarnwick/weapons/WeaponryController.h"

#include "tarnwick/player/sync/WeaponrySnapshot.h"
#include "tarnwick/weapons/KitController.h"
#include "tarnwick/weapons/WeaponController.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponryController)

namespace {
[[noreturn]] void NotYet() {
    throw NotImplementedError("players carry no weapons yet");
}
}  // namespace

bool WeaponryController::HasWeapon(WeaponId id) const {
    for (const WeaponRef& weapon : GetWeapons()) {
        if (weapon->Id() == id) return true;
    }
    return false;
}
Ref<KitController> WeaponryController::Kit() const {
    return _kit.As<KitController>();
}

void WeaponryController::SetWeapon(const WeaponRef&, WeaponSetMode) {
    NotYet();
}
void WeaponryController::SetWeaponById(WeaponId, WeaponSetMode) {
    NotYet();
}
void WeaponryController::SetKit(const Ref<KitController>& kit) {
    _kit = kit;
}

void WeaponryController::TakeWeapon(std::uint8_t) {
    NotYet();
}
void WeaponryController::SelectSlot(std::uint8_t) {}
void WeaponryController::TakeDefaultWeapon() {}

void WeaponryController::TakeWeaponById(WeaponId) {}
void WeaponryController::RemoveSlotIfHeld(std::uint8_t) {}
void WeaponryController::RemoveSlot(std::uint8_t) {}
void WeaponryController::DropSlot(std::uint8_t) {}
void WeaponryController::DropSlotImmediately(std::uint8_t, const Vector3&) {}
void WeaponryController::DropAll(const Vector3&) {}

void WeaponryController::SetWeaponsVisible(bool) {}
Vector3 WeaponryController::EyePosition() const {
    return GetTransform()->Position();
}
Vector3 WeaponryController::EyeForward() const {
    return GetTransform()->Forward();
}

void WeaponryController::ApplyInput(const Player::WeaponryInput&, float, float time) {
    _time = time;
}
WeaponryController::WeaponrySnapshotRef WeaponryController::CreateSnapshot() {
    return std::make_shared<Player::WeaponrySnapshot>();
}
void WeaponryController::SetSnapshot(const WeaponrySnapshotRef&) {}

void WeaponryController::OnReset() {
    Controller::OnReset();
}
void WeaponryController::SetTeam(Game::Team team) {
    Controller::SetTeam(team);
}
void WeaponryController::SetViewMode(Player::ViewMode viewMode) {
    Controller::SetViewMode(viewMode);
}
void WeaponryController::OnBipedMapChanged(const Ref<Player::BipedMap>& map) {
    Controller::OnBipedMapChanged(map);
}
void WeaponryController::OnReturnToPool() {
    Controller::OnReturnToPool();
}

void WeaponryController::OnAimApplied() {}
void WeaponryController::OnAimUpdated() {}
void WeaponryController::OnAnimatorStateApplied() {}

}  // namespace Vornhelm::Tarnwick::Inventory

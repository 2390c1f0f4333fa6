#include "tarnwick/weapons/drop/WeaponDropManager.h"

#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/drop/WeaponDropController.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponDropManager)

namespace {
[[noreturn]] void NotYet() {
    throw NotImplementedError("weapons cannot be dropped yet");
}
}  // namespace

Routine WeaponDropManager::PrepareDrops(std::vector<AssetRef<WeaponParameters>>) {
    NotYet();
    co_return;
}

void WeaponDropManager::Drop(const Ref<WeaponController>&, const Vector3&) {
    NotYet();
}
void WeaponDropManager::DropImmediately(const Ref<WeaponController>&, const Vector3&) {
    NotYet();
}
void WeaponDropManager::Take(int) {
    NotYet();
}
void WeaponDropManager::ClearAll() {
    NotYet();
}
void WeaponDropManager::ApplyLocally(const WeaponDropMessage&) {
    NotYet();
}

WeaponDropManager::DropRef WeaponDropManager::GetDrop(int dropNumber) const {
    const DropRef* const drop = _drops.Find(dropNumber);
    return drop ? *drop : DropRef();
}

const RemoteCalls& WeaponDropManager::GetRemoteCalls() const {
    static const auto& calls = *new RemoteCalls;
    return calls;
}

}  // namespace Vornhelm::Tarnwick::Inventory

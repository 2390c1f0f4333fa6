#include "tarnwick/weapons/model/WeaponLodGroup.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponLodGroup, _weaponLayers, _initialized, _activeLodChildren, _activeLod, _meshRenderers)

void WeaponLodGroup::Initialize(WeaponId id) {
    _weaponId = id;
}
void WeaponLodGroup::SetLevel(int level) {
    _level = level;
}
void WeaponLodGroup::SetVisible(bool) {}
void WeaponLodGroup::Combine() {
    _isCombined = true;
}
void WeaponLodGroup::Separate() {
    _isCombined = false;
}
void WeaponLodGroup::SetMaterial(const Engine::AssetRef<Engine::Material>&) {}
void WeaponLodGroup::Rebuild() {}

}  // namespace Vornhelm::Tarnwick::Inventory

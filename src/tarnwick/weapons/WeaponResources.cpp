#include "tarnwick/weapons/WeaponResources.h"

#include "tarnwick/core/ResourceLoader.h"

namespace Vornhelm::Tarnwick::Inventory {

namespace {

std::string ParametersPath(WeaponId id) {
    return Format("Weapons/{0}/{0}", id);
}

}  // namespace

std::vector<WeaponId> WeaponResources::GetWeaponIds() {
    std::vector<WeaponId> ids = EnumValues<WeaponId>();  // in the order of their numbers
    std::erase_if(ids, [](WeaponId id) { return !IsRegularWeapon(id); });
    return ids;
}

WeaponResources::ParametersRef WeaponResources::LoadParameters(WeaponId id) {
    return ResourceLoader::Load<WeaponParameters>(ParametersPath(id));
}

std::vector<WeaponResources::ParametersRef> WeaponResources::LoadParametersOfIds(
    const std::vector<WeaponId>& ids) {
    std::vector<ParametersRef> all;
    for (const WeaponId id : ids) all.push_back(LoadParameters(id));
    return all;
}

void WeaponResources::PrepareAllParameters() {
    for (const WeaponId id : GetWeaponIds()) ResourceLoader::LoadAsync<WeaponParameters>(ParametersPath(id));
}

}  // namespace Vornhelm::Tarnwick::Inventory

#pragma once

#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

/// Finds what belongs to a weapon by the name of its id. Callers keep what they have loaded.
class WeaponResources {
  public:
    using ParametersRef = AssetRef<WeaponParameters>;

    /// Whether players buy, carry and drop it: all but the bomb and the kit that defuses it.
    static bool IsRegularWeapon(WeaponId id) { return int(id) < 100; }
    /// All regular weapons by their numbers.
    static std::vector<WeaponId> GetWeaponIds();

    static ParametersRef LoadParameters(WeaponId id);
    static std::vector<ParametersRef> LoadParametersOfIds(const std::vector<WeaponId>& ids);
    static std::vector<ParametersRef> LoadAllParameters() { return LoadParametersOfIds(GetWeaponIds()); }
    /// Lets the call above find them loaded later, without holding up the game now.
    static void PrepareAllParameters();
};

}  // namespace Vornhelm::Tarnwick::Inventory

#pragma once

#include <cstdint>

#include "engine/runtime/EnumMembers.h"

namespace Vornhelm::Tarnwick::Inventory {

/// All weapons and kits that players can carry. Assets are found by these names. The numbers determine the
/// kind of weapon; see WeaponIdExtension.
enum class WeaponId : std::uint8_t {
    G22 = 11,
    P350 = 13,
    Deagle = 15,
    UMP45 = 32,
    P90 = 35,
    AKR = 44,
    AKR12 = 45,
    M4 = 46,
    M16 = 47,
    FAMAS = 48,
    AWM = 51,
    M40 = 52,
    SM1014 = 62,
    Knife = 71,
    KnifeKarambit = 72,
    Bomb = 100,
    DefuseKit = 101,
};
ENUM_MEMBERS(WeaponId)

/// The categories of guns. No weapon is Heavy today.
enum class GunCategory : std::uint8_t { None = 0, Pistol = 1, Heavy = 2, Smg = 3, Rifels = 4, Shotgun = 5 };
ENUM_NAMES(GunCategory, None, Pistol, Heavy, Smg, Rifels, Shotgun)

/// Derives a weapon's properties from its number. Works for any byte, even if no weapon has it.
class WeaponIdExtension {
  public:
    /// Where players carry the weapon.
    enum Slot : std::uint8_t { PrimarySlot = 1, PistolSlot = 2, KnifeSlot = 3, BombSlot = 4 };

    static constexpr bool IsKnife(WeaponId id) { return int(id) >= 70 && int(id) < 80; }
    static constexpr std::uint8_t GetSlot(WeaponId id) {
        const int number = int(id);
        return number < 20 ? PistolSlot : number < 70 ? PrimarySlot : number < 100 ? KnifeSlot : BombSlot;
    }
    static constexpr GunCategory GetGunCategory(WeaponId id) {
        const int number = int(id);
        if (number < 20) return GunCategory::Pistol;
        if (number < 40) return GunCategory::Smg;
        if (number < 60) return GunCategory::Rifels;
        if (number < 70) return GunCategory::Shotgun;
        return GunCategory::None;
    }
};

}  // namespace Vornhelm::Tarnwick::Inventory

#pragma once

#include <cstdint>

#include "engine/runtime/Enum.h"

namespace Vornhelm::Tarnwick::Inventory {

/// Everything that a player can have in his hand. Assets are found by these names. The numbers say what kind
/// of weapon it is: below 20 pistols, below 40 submachine guns, below 60 rifles, below 70 shotguns, below 80
/// knives.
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
ENUM_NAMES(WeaponId, G22, P350, Deagle, UMP45, P90, AKR, AKR12, M4, M16, FAMAS, AWM, M40, SM1014, Knife,
           KnifeKarambit, Bomb, DefuseKit)

}  // namespace Vornhelm::Tarnwick::Inventory

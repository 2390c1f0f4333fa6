#pragma once

#include "engine/runtime/Enum.h"

namespace Vornhelm::Tarnwick::Inventory {

/// The parts of weapon models. All except Weapon are children of the model, with the same names.
enum class WeaponPart {
    Magazine1 = 1,
    Magazine2 = 2,  // the one in the left hand
    Magazine3 = 3,
    Gunlock1 = 4,  // slide or bolt
    Gunlock2 = 5,
    Weapon = 6,  // the weapon itself
    MuzzlePoint = 7,
    Sight = 8,
    CollimatorSight = 9,
    SightLense = 10,
    SightReticle = 11,
    Cartridge1 = 12,
    Cartridge2 = 13
};
ENUM_NAMES(WeaponPart, Magazine1, Magazine2, Magazine3, Gunlock1, Gunlock2, Weapon, MuzzlePoint, Sight,
           CollimatorSight, SightLense, SightReticle, Cartridge1, Cartridge2)

}  // namespace Vornhelm::Tarnwick::Inventory

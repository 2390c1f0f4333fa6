#pragma once

#include "engine/data/MessageRecord.h"
#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/inventory/WeaponId.h"

/// Small records that travel with weapons.
namespace Vornhelm::Tarnwick::Inventory {

/// What a weapon is operated as; it says what its snapshots look like.
enum class WeaponType { None = 0, Gun = 1, Grenade = 2, Knife = 3, Bomb = 4, DefuseKit = 5 };
ENUM_NAMES(WeaponType, None, Gun, Grenade, Knife, Bomb, DefuseKit)

/// What the player does with the weapon in his hand during one step.
struct WeaponStateFlags {
    bool FireHeld = false;
    bool AimPressed = false;
    bool ReloadPressed = false;
    bool UseHeld = false;
    bool SecondActionPressed = false;  // looks at a knife from all sides

    static void Exchange(auto& codec, auto& m) {
        codec(m.FireHeld, m.AimPressed, m.ReloadPressed, m.UseHeld, m.SecondActionPressed);
    }
};

/// What becomes of a weapon that a player gets.
enum class WeaponSetMode {
    SetAndTake,            // he takes it in hand
    SetAndTakeByPriority,  // only if its slot comes before the one in hand, or is the same
    OnlySet,               // only if its slot is the one in hand
};

/// How far a shot may miss now, in degrees; the crosshair shows it.
struct RecoilOffset {
    float SpreadAngle = 0;
    float KickAngle = 0;
};

/// A weapon that a player keeps for the next round.
struct WeaponSkinPair {
    Inventory::WeaponId WeaponId{};
    Main::Inventory::InventoryItemId SkinId{};
};

}  // namespace Vornhelm::Tarnwick::Inventory

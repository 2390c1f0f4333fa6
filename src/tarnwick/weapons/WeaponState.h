#pragma once

#include "engine/data/MessageRecord.h"
#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/inventory/WeaponId.h"

/// Small types that weapons pass around.
namespace Vornhelm::Tarnwick::Inventory {

/// How a weapon is used, which also determines the type of its snapshots.
enum class WeaponType { None = 0, Gun = 1, Grenade = 2, Knife = 3, Bomb = 4, DefuseKit = 5 };
ENUM_NAMES(WeaponType, None, Gun, Grenade, Knife, Bomb, DefuseKit)

/// What the player does with the weapon in hand, or with the kit, during one step.
struct WeaponStateFlags {
    bool FireHeld = false;
    bool AimPressed = false;
    bool ReloadPressed = false;
    bool UseHeld = false;
    bool SecondActionPressed = false;  // inspects a knife from all sides

    static void Exchange(auto& codec, auto& m) {
        codec(m.FireHeld, m.AimPressed, m.ReloadPressed, m.UseHeld, m.SecondActionPressed);
    }
};

/// What happens when a player gets a weapon.
enum class WeaponSetMode {
    SetAndTake,            // the player takes it in hand
    SetAndTakeByPriority,  // taken only if its slot comes before the one in hand, or is the same
    OnlySet,               // taken only if its slot is the one in hand
};

/// How far a shot may currently deviate from the aim, in degrees. The crosshair shows it.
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

#pragma once

#include <cstdint>

#include "engine/runtime/Enum.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// A badge's rarity, for its colour. The numbers are those of ItemRarity.
enum class BadgeRarity : std::int32_t { None = 0, Uncommon = 2, Rare, Epic, Legendary, Arcane };
ENUM_NAMES(BadgeRarity, None, Uncommon, Rare, Epic, Legendary, Arcane)

/// Skins that a case can contain, or successive medals.
enum class ItemCollection : std::int32_t { None, Assistance, Origin, Veteran2018 };
ENUM_NAMES(ItemCollection, None, Assistance, Origin, Veteran2018)

/// With the numbers that the services use.
enum class CurrencyType : std::int32_t { None = 0, Coins = 101, Gold = 102 };
ENUM_NAMES(CurrencyType, None, Coins, Gold)

/// The state of an owned item: one of these, or 0.
struct InventoryItemState {
    static constexpr std::int32_t Equipped = 1;
    static constexpr std::int32_t New = 2;  // the player has not seen it yet

    static constexpr bool IsEquipped(std::int32_t state) { return state == Equipped; }
    static constexpr bool IsNew(std::int32_t state) { return state == New; }
    static constexpr std::int32_t ToggleEquipped(std::int32_t state) { return state ^ Equipped; }
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

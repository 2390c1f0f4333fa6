#pragma once

#include <cstdint>
#include <span>

#include "servers/store/Item.h"

namespace Servers {

/// A kind of item that players can own.
struct ItemDefinition {
    std::int32_t id;
    const char* name;
    int rarity;  // 0 none, 1 common to 6 arcane
    const char* collection;

    bool IsForSale() const { return IsCase() || IsBox(); }
    Currency PriceCurrency() const { return IsCase() ? Currency::Gold : Currency::Coins; }
    int Price() const { return 100; }
    int SellPrice() const { return 10 * rarity; }  // in gold
    bool IsBadge() const { return id >= 100 && id < 200; }
    bool IsCase() const { return id >= 300 && id < 400; }
    bool IsBox() const { return id >= 400 && id < 500; }
    bool IsSkin() const { return id >= 1000; }
    /// Only for skins.
    int Weapon() const { return id / 1000; }
};

/// All kinds of items, by ID.
std::span<const ItemDefinition> ItemCatalogue();
/// Returns null for an unknown ID.
const ItemDefinition* FindItemDefinition(std::int32_t id);

}  // namespace Servers

#pragma once

#include <cstdint>

namespace Servers {

enum class ItemState : std::int32_t { Plain = 0, Equipped = 1, New = 2 };

/// One item that a player owns.
struct Item {
    std::int32_t id = 0;          // of this item; not reused unless the store gets damaged
    std::int32_t definition = 0;  // of its kind
    ItemState state = ItemState::Plain;
};

enum class Currency : std::int32_t { Coins = 101, Gold = 102 };

}  // namespace Servers

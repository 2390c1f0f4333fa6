#pragma once

#include <cstdint>

#include "engine/runtime/Enum.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// In ascending order.
enum class ItemRarity : std::int32_t { None, Common, Uncommon, Rare, Epic, Legendary, Arcane };
ENUM_NAMES(ItemRarity, None, Common, Uncommon, Rare, Epic, Legendary, Arcane)

}  // namespace Vornhelm::Tarnwick::Main::Inventory

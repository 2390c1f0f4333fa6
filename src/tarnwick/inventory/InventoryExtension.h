#pragma once

#include "tarnwick/backend/client/models/InventoryRecords.h"
#include "tarnwick/inventory/ItemRarity.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// What the properties of a kind of item mean to the game.
class InventoryExtension {
  public:
    /// None when the definition has no rarity that the game knows.
    static ItemRarity GetRarity(const Brannic::ItemDefinition& definition);
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

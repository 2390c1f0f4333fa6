#pragma once

#include <map>
#include <memory>
#include <string_view>

#include "tarnwick/backend/client/models/InventoryRecords.h"
#include "tarnwick/inventory/InventoryItemId.h"

namespace Vornhelm::Tarnwick {

/// The kinds of items, as the service has described them in this run of the game.
struct SkerrInventory {
    using Definition = std::shared_ptr<const Brannic::ItemDefinition>;

    static std::map<Main::Inventory::InventoryItemId, Definition>& Definitions();
    /// Takes a description from the service's configuration: id, rarity, price, nothing, collection.
    static void AddDefinition(std::string_view text);
};

}  // namespace Vornhelm::Tarnwick

#pragma once

#include <map>
#include <memory>
#include <string_view>

#include "tarnwick/backend/client/models/InventoryRecords.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/inventory/InventoryItemId.h"

namespace Vornhelm::Tarnwick {

/// The service's data about items. Definitions are kept until the game ends.
struct SkerrInventory {
    using Definition = std::shared_ptr<const Brannic::ItemDefinition>;

    static std::map<Main::Inventory::InventoryItemId, Definition>& Definitions();
    /// Adds a definition from the service's configuration: id, rarity, selling price, an unused field,
    /// collection.
    static void AddDefinition(std::string_view text);

    // The player's own items and money are in the profile.

    /// Raised once for all changes that arrive together.
    static Event<>& ItemsChanged();
    static Event<>& CurrencyChanged();
};

}  // namespace Vornhelm::Tarnwick

#pragma once

#include <functional>

#include "tarnwick/inventory/InventoryManager.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The order in which players see their items: new ones first, beginning with the rarest skins; then cases,
/// boxes, skins and the rest. Equal items keep their order.
struct InventoryItemComparer {
    static void SortDescending(
        InventoryManager::Items& items,
        const std::function<bool(const Brannic::InventoryItem&)>& isNew = &InventoryExtension::IsNew);
};

/// The order of the shop: boxes, then cases.
struct ShopDefinitionComparer {
    static void SortAscending(std::vector<InventoryManager::DefinitionRef>& definitions);
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

#pragma once

#include "tarnwick/main/inventory/actions/InventoryAction.h"
#include "tarnwick/ui/ActionList.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// All that the player can do with items: one action for each kind, made at first use.
class InventoryActionRegistry {
  public:
    using ItemRef = InventoryManager::ItemRef;
    using DefinitionRef = InventoryManager::DefinitionRef;

    /// InvalidOperationError when there is none.
    static const InventoryAction& Get(InventoryActionKind kind) { return All().Get(kind); }
    static void ApplyToItem(InventoryActionKind kind, const ItemRef& item) { Get(kind).ApplyToItem(item); }
    static void ApplyToDefinition(InventoryActionKind kind, const DefinitionRef& definition) {
        Get(kind).ApplyToDefinition(definition);
    }

  private:
    static const ActionList<InventoryAction>& All();
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

#pragma once

#include "tarnwick/main/inventory/actions/InventoryAction.h"
#include "tarnwick/ui/ActionList.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// All actions on items: one of each kind, created on first use.
class InventoryActionRegistry {
  public:
    using ItemRef = InventoryManager::ItemRef;
    using DefinitionRef = InventoryManager::DefinitionRef;

    /// Throws InvalidOperationError if there is none of this kind.
    static const InventoryAction& Get(InventoryActionKind kind) { return All().Get(kind); }
    static void ApplyToItem(InventoryActionKind kind, const ItemRef& item) { Get(kind).ApplyToItem(item); }
    static void ApplyToDefinition(InventoryActionKind kind, const DefinitionRef& definition) {
        Get(kind).ApplyToDefinition(definition);
    }

  private:
    static const ActionList<InventoryAction>& All();
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

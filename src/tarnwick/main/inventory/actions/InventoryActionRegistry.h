#pragma once

#include <memory>
#include <vector>

#include "tarnwick/main/inventory/actions/InventoryAction.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// All that the player can do with items: one action for each kind, made at first use.
class InventoryActionRegistry {
  public:
    using ItemRef = InventoryManager::ItemRef;
    using DefinitionRef = InventoryManager::DefinitionRef;

    /// InvalidOperationError when there is none.
    static const InventoryAction& Get(InventoryActionKind kind);
    static void ApplyToItem(InventoryActionKind kind, const ItemRef& item) { Get(kind).ApplyToItem(item); }
    static void ApplyToDefinition(InventoryActionKind kind, const DefinitionRef& definition) {
        Get(kind).ApplyToDefinition(definition);
    }

  private:
    using Actions = std::vector<std::unique_ptr<const InventoryAction>>;
    static const Actions& All();
    /// An action without a title is refused and logged.
    static void Register(Actions& actions, std::unique_ptr<const InventoryAction> action);
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

#pragma once

#include "tarnwick/main/inventory/actions/InventoryActionRegistry.h"
#include "tarnwick/ui/ActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// A menu of the actions in `_ids` that are possible with an item.
class InventoryActionPopupMenu : public ActionPopupMenu<InventoryActionRegistry, InventoryActionKind> {
    using Base = ActionPopupMenu<InventoryActionRegistry, InventoryActionKind>;
    REFLECTED(InventoryActionPopupMenu, Base)

  public:
    using ItemRef = InventoryManager::ItemRef;
    using DefinitionRef = InventoryManager::DefinitionRef;

    // Both show the menu at a position on the screen, in pixels. It closes at once if no action is possible.
    void ShowForItem(const ItemRef& item, Vector2 position);
    void ShowForDefinition(const DefinitionRef& definition, Vector2 position);

  protected:
    void OnItemSelected(InventoryActionKind kind) override;

  private:
    void ShowActions(Vector2 position);

    // At most one of these is set
    ItemRef _item;
    DefinitionRef _definition;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

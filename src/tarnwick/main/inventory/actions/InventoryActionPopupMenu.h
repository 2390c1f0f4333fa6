#pragma once

#include "tarnwick/main/inventory/actions/InventoryActionRegistry.h"
#include "tarnwick/ui/ActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Lists what can be done with an item, out of the actions that its screen has chosen.
class InventoryActionPopupMenu : public ActionPopupMenu<InventoryActionRegistry, InventoryActionKind> {
    using Base = ActionPopupMenu<InventoryActionRegistry, InventoryActionKind>;
    REFLECTED(InventoryActionPopupMenu, Base)

  public:
    using ItemRef = InventoryManager::ItemRef;
    using DefinitionRef = InventoryManager::DefinitionRef;

    // At a place on the screen, in pixels. It closes at once when there is nothing to do.
    void ShowForItem(const ItemRef& item, Vector2 position);
    void ShowForDefinition(const DefinitionRef& definition, Vector2 position);

  protected:
    void OnItemSelected(InventoryActionKind kind) override;

  private:
    void ShowActions(Vector2 position);

    // One of the two
    ItemRef _item;
    DefinitionRef _definition;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

#include "tarnwick/main/inventory/actions/InventoryActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(InventoryActionPopupMenu)

void InventoryActionPopupMenu::ShowForItem(const ItemRef& item, Vector2 position) {
    if (!item) throw ArgumentNullError("the menu of actions has no item");
    _item = item;
    _definition = nullptr;
    ShowActions(position);
}

void InventoryActionPopupMenu::ShowForDefinition(const DefinitionRef& definition, Vector2 position) {
    if (!definition) throw ArgumentNullError("the menu of actions has no item");
    _item = nullptr;
    _definition = definition;
    ShowActions(position);
}

void InventoryActionPopupMenu::ShowActions(Vector2 position) {
    Base::ShowActions(position, true, [this](InventoryActionKind kind) {
        const InventoryAction& action = InventoryActionRegistry::Get(kind);
        return _item ? action.CanApplyToItem(_item) : action.CanApplyToDefinition(_definition);
    });
}

void InventoryActionPopupMenu::OnItemSelected(InventoryActionKind kind) {
    if (_item) {
        InventoryActionRegistry::ApplyToItem(kind, _item);
    } else {
        InventoryActionRegistry::ApplyToDefinition(kind, _definition);
    }
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

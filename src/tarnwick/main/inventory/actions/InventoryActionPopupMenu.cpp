#include "tarnwick/main/inventory/actions/InventoryActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(InventoryActionPopupMenu, _ids)

void InventoryActionPopupMenu::WhenCreated() {
    PopupMenu::WhenCreated();
    for (const InventoryActionKind kind : _ids) {
        const auto item = std::make_shared<PopupMenuItem>(InventoryActionRegistry::Get(kind).Title());
        AddItem(item);
        _actions.Set(item, kind);
    }
    SetItemSelectedHandler(Action<const PopupMenuItemRef&>(this, &InventoryActionPopupMenu::OnItemSelected));
}

void InventoryActionPopupMenu::ShowForItem(const ItemRef& item, Vector2 position) {
    if (!item) throw ArgumentNullError("a menu of actions needs an item");
    _item = item;
    _definition = nullptr;
    ShowActions(position);
}

void InventoryActionPopupMenu::ShowForDefinition(const DefinitionRef& definition, Vector2 position) {
    if (!definition) throw ArgumentNullError("a menu of actions needs an item");
    _item = nullptr;
    _definition = definition;
    ShowActions(position);
}

void InventoryActionPopupMenu::ShowActions(Vector2 position) {
    Show();  // makes the lines when it is the first time
    bool isEmpty = true;
    for (const auto& [line, kind] : _actions) {
        const bool isOffered = IsOffered(kind);
        SetItemVisible(line, isOffered);
        isEmpty &= !isOffered;
    }
    ShowAt(position, true);
    if (isEmpty) Hide();
}

bool InventoryActionPopupMenu::IsOffered(InventoryActionKind kind) const {
    const InventoryAction& action = InventoryActionRegistry::Get(kind);
    return _item ? action.CanApplyToItem(_item) : action.CanApplyToDefinition(_definition);
}

void InventoryActionPopupMenu::OnItemSelected(const PopupMenuItemRef& item) {
    const InventoryActionKind kind = _actions.At(item);
    if (_item) {
        InventoryActionRegistry::ApplyToItem(kind, _item);
    } else {
        InventoryActionRegistry::ApplyToDefinition(kind, _definition);
    }
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

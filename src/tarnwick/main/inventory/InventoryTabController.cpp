#include "tarnwick/main/inventory/InventoryTabController.h"

#include "tarnwick/main/inventory/InventoryItemComparer.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(InventoryTabController, _popupMenu)

std::vector<InventoryManager::ItemRef> InventoryTabController::GetItems() {
    const InventoryManager& manager = *InventoryManager::Instance();
    InventoryManager::Items items = manager.GetItems();
    // A newer service may have items that this game has no picture or name for.
    std::erase_if(items, [&](const ItemRef& item) {
        return !manager.HasDefinition(InventoryItemId(item->Definition()->Id));
    });
    for (const ItemRef& item : items) {
        if (InventoryExtension::IsNew(*item)) _newItems.insert(item->Id());
    }
    InventoryItemComparer::SortDescending(
        items, [this](const Brannic::InventoryItem& item) { return _newItems.contains(item.Id()); });
    return items;
}

void InventoryTabController::OnItemClicked(const Ref<SkinItemView>& view, const ItemRef& item,
                                           const PointerEvent& event) {
    _popupMenu->ShowForItem(item, event.position);
    if (!InventoryExtension::IsNew(*item)) return;
    view->SetNew(false);
    InventoryManager::Instance()->MarkSeen(item);
}

void InventoryTabController::OnOpen() {
    _newItems.clear();
    Base::OnOpen();
    InventoryManager::Instance()->ItemsChanged().Add(this, &InventoryTabController::Reload);
}

void InventoryTabController::OnClose() {
    Base::OnClose();
    InventoryManager::Instance()->ItemsChanged().Remove(this, &InventoryTabController::Reload);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

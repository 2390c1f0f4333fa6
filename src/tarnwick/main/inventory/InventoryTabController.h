#pragma once

#include <set>

#include "tarnwick/main/inventory/InventoryBaseTabController.h"
#include "tarnwick/main/inventory/actions/InventoryActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The tab with the items that the player owns.
class InventoryTabController
    : public InventoryBaseTabController<InventoryTabController, SkinItemView, InventoryManager::ItemRef> {
    using Base = InventoryBaseTabController<InventoryTabController, SkinItemView, InventoryManager::ItemRef>;
    REFLECTED(InventoryTabController, Base)

  protected:
    using ItemRef = InventoryManager::ItemRef;

    std::vector<ItemRef> GetItems() override;
    void BindItem(const Ref<SkinItemView>& view, const ItemRef& item) override { view->SetItem(*item); }
    void OnItemClicked(const Ref<SkinItemView>& view, const ItemRef& item,
                       const PointerEvent& event) override;

    void OnOpen() override;
    void OnClose() override;
    void CloseOnDestroy() override {}

  private:
    Ref<InventoryActionPopupMenu> _popupMenu;

    /// The items that have been new at any time since the tab was opened. They stay in front until it is
    /// opened again: otherwise an item would move away as soon as the player has looked at it, and the next
    /// tap would hit another one.
    std::set<std::int32_t> _newItems;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

#pragma once

#include "tarnwick/main/inventory/InventoryBaseTabController.h"
#include "tarnwick/main/inventory/actions/InventoryActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The page of the items that the player owns.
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
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

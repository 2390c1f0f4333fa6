#pragma once

#include "tarnwick/main/inventory/InventoryBaseTabController.h"
#include "tarnwick/main/inventory/actions/InventoryActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The tab with the items that the player can buy.
class ShopTabController
    : public InventoryBaseTabController<ShopTabController, ShopItemView, InventoryManager::DefinitionRef> {
    using Base = InventoryBaseTabController<ShopTabController, ShopItemView, InventoryManager::DefinitionRef>;
    REFLECTED(ShopTabController, Base)

  protected:
    using DefinitionRef = InventoryManager::DefinitionRef;

    std::vector<DefinitionRef> GetItems() override;
    void BindItem(const Ref<ShopItemView>& view, const DefinitionRef& definition) override;
    void OnItemClicked(const Ref<ShopItemView>& view, const DefinitionRef& definition,
                       const PointerEvent& event) override;
    void CloseOnDestroy() override {}

  private:
    Ref<InventoryActionPopupMenu> _popupMenu;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

#pragma once

#include "tarnwick/main/inventory/InventoryBaseTabController.h"
#include "tarnwick/main/inventory/craft/CraftItemView.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Main::Inventory::Craft {

/// Trades ten skins of one rarity, selected by the player, for one that the service chooses.
class CraftController
    : public InventoryBaseTabController<CraftController, CraftItemView, std::shared_ptr<CraftItem>> {
    using Base = InventoryBaseTabController<CraftController, CraftItemView, std::shared_ptr<CraftItem>>;
    REFLECTED(CraftController, Base)

  public:
    using ItemRef = InventoryManager::ItemRef;
    using Row = std::shared_ptr<CraftItem>;

    /// Offers this skin, already selected, and all others of its rarity. Items that are added or lost while
    /// the screen is open are ignored.
    void Show(const ItemRef& item);

    void Init() override;
    bool IsOverlay() const override { return true; }

  protected:
    std::vector<Row> GetItems() override { return _rows; }
    int RowsPerPage() override { return _rowCount; }
    void BindItem(const Ref<CraftItemView>& view, const Row& row) override { view->Bind(*row); }
    void OnItemClicked(const Ref<CraftItemView>& view, const Row& row, const PointerEvent& event) override;

    void OnOpen() override;
    void OnClose() override;
    void CloseOnDestroy() override {}

  private:
    InventoryManager::Items SelectedItems() const;
    void UpdateSelection();
    void OnCraftClicked();
    Task<> CraftAsync(InventoryManager::Items items);
    static void ShowCraftedItem(const InventoryManager::DefinitionRef& definition);

    Ref<Label> _selectedCountText;
    std::string _pattern = "{0} / " + Engine::ToText(InventoryManager::SkinsPerCraft);  // for the count
    int _rowCount = 2;
    Ref<Button> _craftButton;
    Ref<CloseButton> _closeButton;

    std::vector<Row> _rows;
    int _selectedCount = 0;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory::Craft

#include "tarnwick/main/inventory/craft/CraftController.h"

#include "tarnwick/main/inventory/inspect/InspectController.h"
#include "tarnwick/service/UserEventReporter.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/Dialogs.h"

namespace Vornhelm::Tarnwick::Main::Inventory::Craft {

FIELDS(CraftController, _selectedCountText, _pattern, _rowCount, _craftButton, _closeButton)

void CraftController::Init() {
    Base::Init();
    _closeButton->SetAction({this, &CraftController::Close});
    _craftButton->Clicked().Add(this, &CraftController::OnCraftClicked);
}

void CraftController::Show(const ItemRef& item) {
    if (!item) throw ArgumentNullError("there is no skin to craft with");
    const ItemRarity rarity = InventoryExtension::GetRarity(*item->Definition());
    _rows = {std::make_shared<CraftItem>(item, true)};
    for (const ItemRef& other : InventoryManager::Instance()->GetSkinItems()) {
        // The items are new objects each time, so only the id shows whether it is the same one.
        if (other->Id() == item->Id() || !InventoryExtension::CanCraft(*other->Definition())) continue;
        if (InventoryExtension::GetRarity(*other->Definition()) != rarity) continue;
        _rows.push_back(std::make_shared<CraftItem>(other, false));
    }
    Open();
}

void CraftController::OnOpen() {
    Base::OnOpen();
    UpdateSelection();
}

void CraftController::OnClose() {
    Base::OnClose();
    _rows.clear();
}

// --- Selection ---

void CraftController::OnItemClicked(const Ref<CraftItemView>& view, const Row& row, const PointerEvent&) {
    if (!row->Selected && _selectedCount >= InventoryManager::SkinsPerCraft) return;
    row->Selected = !row->Selected;
    view->Bind(*row);
    UpdateSelection();
}

InventoryManager::Items CraftController::SelectedItems() const {
    InventoryManager::Items items;
    for (const Row& row : _rows) {
        if (row->Selected) items.push_back(row->Item);
    }
    return items;
}

void CraftController::UpdateSelection() {
    _selectedCount = int(SelectedItems().size());
    _selectedCountText->SetText(*LocalizationTerms::Common::Text14() + ": " +
                                Format(_pattern, _selectedCount));
    _craftButton->SetInteractable(_selectedCount == InventoryManager::SkinsPerCraft);
}

// --- Crafting ---

void CraftController::OnCraftClicked() {
    Detach(CraftAsync(SelectedItems()));
}

Task<> CraftController::CraftAsync(InventoryManager::Items items) {
    const Ref<CraftController> self(this);
    const auto close = [self] {
        if (self && self->IsOpened()) self->Close();
    };
    Brannic::InventoryChange change;
    try {
        change = co_await AsyncDialogs::ShowWaitDialogWhile(
            InventoryManager::Instance()->CraftAsync(std::move(items)));
    } catch (const std::exception&) {
        if (self) {
            Dialogs::ShowAlert(LocalizationTerms::Inventory::Text6(),
                               LocalizationTerms::Service::OperationFailed());
        }
        close();
        throw;
    }
    close();
    if (!change.HasItems()) co_return;  // the connection is lost, and the player is told elsewhere
    const InventoryManager::DefinitionRef made = change.Items.at(0)->Definition();
    UserEventReporter::ReportCraft(*made);
    if (self) ShowCraftedItem(made);
}

void CraftController::ShowCraftedItem(const InventoryManager::DefinitionRef& definition) {
    if (!InventoryManager::Instance()->HasDefinition(InventoryItemId(definition->Id))) {
        return;  // the service is newer than this game
    }
    // While the inspect screen is still loading, the player finds the new skin in the inventory.
    if (InspectController::Instance()) InspectController::Instance()->Inspect(definition);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory::Craft

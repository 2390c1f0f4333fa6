#include "tarnwick/main/inventory/actions/EquipActions.h"

#include "tarnwick/main/inventory/InventoryTabController.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

namespace {

bool CanBeWorn(const InventoryManager::ItemRef& item) {
    const InventoryManager& manager = *InventoryManager::Instance();
    return manager.IsSkin(*item->Definition()) || manager.IsBadge(*item->Definition());
}

/// Stores the new state at once. If the request fails, the player is told, but the state stays.
Task<> ChangeState(InventoryManager::ItemRef item, int state) {
    item->SetFlags(state);
    const Ref<InventoryManager> manager = InventoryManager::Instance();
    manager->SetItemState(Engine::ToText(item->Id()), state);
    co_await AsyncDialogs::RunWithWaitDialog(manager->ApplyItem(item, true));
    if (const auto tab = InventoryTabController::Instance(); tab && tab->IsOpened()) tab->Redraw();
}

}  // namespace

std::optional<std::string> EquipAction::Title() const {
    return LocalizationTerms::Inventory::Text10();
}
bool EquipAction::CanApplyToItem(const ItemRef& item) const {
    return CanBeWorn(item) && !InventoryExtension::IsEquipped(*item);
}
void EquipAction::ApplyToItem(const ItemRef& item) const {
    Detach(ChangeState(item, InventoryItemState::Equipped));
}

std::optional<std::string> UnequipAction::Title() const {
    return LocalizationTerms::Inventory::Text11();
}
bool UnequipAction::CanApplyToItem(const ItemRef& item) const {
    return CanBeWorn(item) && InventoryExtension::IsEquipped(*item);
}
void UnequipAction::ApplyToItem(const ItemRef& item) const {
    Detach(ChangeState(item, 0));
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

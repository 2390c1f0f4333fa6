#include "tarnwick/main/inventory/actions/CraftAction.h"

#include "tarnwick/main/inventory/craft/CraftController.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

std::optional<std::string> CraftAction::Title() const {
    return LocalizationTerms::Inventory::Text9();
}
bool CraftAction::CanApplyToItem(const ItemRef& item) const {
    // Medals also have a rarity.
    if (!InventoryManager::Instance()->IsSkin(*item->Definition())) return false;
    const ItemRarity rarity = InventoryExtension::GetRarity(*item->Definition());
    return rarity >= ItemRarity::Common && rarity <= ItemRarity::Legendary;
}
void CraftAction::ApplyToItem(const ItemRef& item) const {
    Craft::CraftController::Instance()->Show(item);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

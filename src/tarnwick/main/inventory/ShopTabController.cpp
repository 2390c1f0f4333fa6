#include "tarnwick/main/inventory/ShopTabController.h"

#include "tarnwick/main/inventory/InventoryItemComparer.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(ShopTabController, _popupMenu)

std::vector<InventoryManager::DefinitionRef> ShopTabController::GetItems() {
    std::vector<DefinitionRef> definitions = InventoryManager::Instance()->GetCaseDefinitions();
    std::erase_if(definitions, [](const DefinitionRef& one) {
        return !InventoryManager::HasCoinsPrice(*one) && !InventoryManager::HasGoldPrice(*one);
    });
    ShopDefinitionComparer::SortAscending(definitions);
    return definitions;
}

void ShopTabController::BindItem(const Ref<ShopItemView>& view, const DefinitionRef& definition) {
    const CurrencyType currency = InventoryManager::GetPriceCurrency(*definition);
    view->SetDefinition(*definition);
    view->SetCurrency(currency);
    view->SetPrice(InventoryManager::GetPrice(*definition, currency, 1));
}

void ShopTabController::OnItemClicked(const Ref<ShopItemView>&, const DefinitionRef& definition,
                                      const PointerEvent& event) {
    _popupMenu->ShowForDefinition(definition, event.position);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

#include "tarnwick/main/inventory/InventoryItemComparer.h"

#include <tuple>

#include "engine/runtime/Sort.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

namespace {

/// Returns the sort key. The lowest comes first.
std::tuple<int, int, int> SortKeyOf(const Brannic::InventoryItem& item, bool isNew) {
    const Brannic::ItemDefinition& definition = *item.Definition();
    const int group = isNew ? 0 : 1;
    if (InventoryExtension::IsCase(definition)) return {group, 1, 0};
    if (InventoryExtension::IsBox(definition)) return {group, 2, 0};
    if (!InventoryExtension::IsSkin(definition)) return {group, 4, 0};
    return {group, isNew ? 0 : 3, -int(InventoryExtension::GetRarity(definition))};
}

}  // namespace

void InventoryItemComparer::SortDescending(
    InventoryManager::Items& items, const std::function<bool(const Brannic::InventoryItem&)>& isNew) {
    SortBy(items, [&](const InventoryManager::ItemRef& item) {
        return item ? SortKeyOf(*item, isNew(*item)) : std::tuple(2, 0, 0);
    });
}

void ShopDefinitionComparer::SortAscending(std::vector<InventoryManager::DefinitionRef>& definitions) {
    SortBy(definitions, [](const InventoryManager::DefinitionRef& one) {
        return !one ? 0 : InventoryExtension::IsCase(*one) ? 2 : 1;
    });
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

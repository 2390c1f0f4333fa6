#include "tarnwick/inventory/InventoryExtension.h"

#include "protocol/players/Texts.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/service/SkerrInventory.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

using namespace ServiceProtocol;

ItemRarity InventoryExtension::GetRarity(const ItemDefinition& definition) {
    const auto text = definition.Properties.find(ItemProperty::Rarity);
    if (text != definition.Properties.end()) {
        const auto number = TryParse<std::int32_t>(text->second);
        if (number >= std::int32_t(ItemRarity::None) && number <= std::int32_t(ItemRarity::Arcane)) {
            return ItemRarity(*number);
        }
    }
    const Log& log = Log::Of<InventoryExtension>();
    if (log.IsDebugEnabled()) log.DebugFormat("no rarity: {0} ({1})", definition.Name, definition.Id);
    return ItemRarity::None;
}

ItemRarity InventoryExtension::GetRarity(const InventoryItemDefintion& definition) {
    const auto known = SkerrInventory::Definitions().find(definition.Id());
    if (known == SkerrInventory::Definitions().end()) {
        throw KeyNotFoundError("the service has not described " + ToText(definition.Id()));
    }
    return GetRarity(*known->second);
}

ItemCollection InventoryExtension::GetCollection(const ItemDefinition& definition) {
    const auto text = definition.Properties.find(ItemProperty::Collection);
    if (text == definition.Properties.end()) return ItemCollection::None;
    const auto collection = TryParseEnum<ItemCollection>(text->second, true);
    if (!collection) throw ArgumentError("there is no collection " + text->second);
    return *collection;
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

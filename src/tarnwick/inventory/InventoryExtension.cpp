#include "tarnwick/inventory/InventoryExtension.h"

#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

ItemRarity InventoryExtension::GetRarity(const Brannic::ItemDefinition& definition) {
    const auto text = definition.Properties.find("rarity");
    if (text != definition.Properties.end()) {
        const auto number = Engine::TryParse<std::int32_t>(text->second);
        if (number >= std::int32_t(ItemRarity::None) && number <= std::int32_t(ItemRarity::Arcane)) {
            return ItemRarity(*number);
        }
    }
    const Log& log = Log::Of<InventoryExtension>();
    if (log.IsDebugEnabled()) log.DebugFormat("no rarity: {0} ({1})", definition.Name, definition.Id);
    return ItemRarity::None;
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

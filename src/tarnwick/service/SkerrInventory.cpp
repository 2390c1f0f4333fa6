#include "tarnwick/service/SkerrInventory.h"

#include "protocol/players/Texts.h"
#include "tarnwick/inventory/InventoryExtension.h"
#include "tarnwick/inventory/ItemName.h"
#include "tarnwick/service/RecordFields.h"

namespace Vornhelm::Tarnwick {

using namespace Main::Inventory;

std::map<InventoryItemId, SkerrInventory::Definition>& SkerrInventory::Definitions() {
    static auto* const definitions = new std::map<InventoryItemId, Definition>;
    return *definitions;
}

void SkerrInventory::AddDefinition(std::string_view text) {
    constexpr int price = 100;
    const RecordFields fields("item definition", text, ";", 5);
    const int id = fields.Number<int>(0);
    const auto currency =
        InventoryExtension::IsCase(InventoryItemId(id)) ? CurrencyType::Gold : CurrencyType::Coins;

    auto definition = std::make_shared<Brannic::ItemDefinition>();
    definition->BuyPrices = {{int(currency), price}};
    definition->Name = ItemName(InventoryItemId(id));
    definition->Id = id;
    definition->Properties = {{ServiceProtocol::ItemProperty::Rarity, fields.Text(1)},
                              {ServiceProtocol::ItemProperty::Collection, fields.Text(4)}};
    definition->SellPrices = {{int(CurrencyType::Gold), fields.Number<int>(2)}};
    Definitions()[InventoryItemId(id)] = definition;
}

Event<>& SkerrInventory::ItemsChanged() {
    static auto* const event = new Event<>;
    return *event;
}

Event<>& SkerrInventory::CurrencyChanged() {
    static auto* const event = new Event<>;
    return *event;
}

}  // namespace Vornhelm::Tarnwick

#pragma once

#include "tarnwick/backend/client/models/InventoryRecords.h"
#include "tarnwick/inventory/ItemDefinitions.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Interprets the numbers and strings of items.
class InventoryExtension {
  public:
    using ItemDefinition = Brannic::ItemDefinition;

    // --- Rarity, which only the service's definitions contain: None if it is missing or unknown. Throws
    // KeyNotFoundError if the service has not described the item. ---

    static ItemRarity GetRarity(const ItemDefinition& definition);
    static ItemRarity GetRarity(const InventoryItemDefintion& definition);
    static BadgeRarity GetBadgeRarity(const ItemDefinition& definition) {
        return BadgeRarity(GetRarity(definition));
    }
    static BadgeRarity GetBadgeRarity(const InventoryItemDefintion& definition) {
        return BadgeRarity(GetRarity(definition));
    }

    /// Returns None if the definition names no collection. Throws ArgumentError if it names an unknown one.
    static ItemCollection GetCollection(const ItemDefinition& definition);

    // --- Kinds ---

    static bool IsSkin(const ItemDefinition& definition) {
        return definition.Id >= 1000 && definition.Id < 299'001;
    }
    /// Case numbers end where box numbers begin.
    static constexpr InventoryItemId FirstCase{300}, FirstBox{400}, EndOfBoxes{500};
    static bool IsCase(InventoryItemId id) { return id >= FirstCase && id < FirstBox; }
    static bool IsCase(const ItemDefinition& definition) { return IsCase(InventoryItemId(definition.Id)); }
    static bool IsBox(InventoryItemId id) { return id >= FirstBox && id < EndOfBoxes; }
    static bool IsBox(const ItemDefinition& definition) { return IsBox(InventoryItemId(definition.Id)); }

    // --- Owned items ---

    static bool IsEquipped(const Brannic::InventoryItem& item) {
        return InventoryItemState::IsEquipped(item.Flags());
    }
    static bool IsNew(const Brannic::InventoryItem& item) { return InventoryItemState::IsNew(item.Flags()); }
    /// Whether the item may be offered as an ingredient.
    static bool CanCraft(const ItemDefinition&) { return true; }
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

#pragma once

#include "tarnwick/backend/client/models/InventoryRecords.h"
#include "tarnwick/inventory/ItemDefinitions.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// What the numbers and texts of items mean to the game.
class InventoryExtension {
  public:
    using ItemDefinition = Brannic::ItemDefinition;

    // --- Rarity: None when the service's definition has none that the game knows. For the game's own
    // definitions the service must have sent its one; else KeyNotFoundError. ---

    static ItemRarity GetRarity(const ItemDefinition& definition);
    static ItemRarity GetRarity(const InventoryItemDefintion& definition);
    static BadgeRarity GetBadgeRarity(const ItemDefinition& definition) {
        return BadgeRarity(GetRarity(definition));
    }
    static BadgeRarity GetBadgeRarity(const InventoryItemDefintion& definition) {
        return BadgeRarity(GetRarity(definition));
    }

    /// ArgumentError for a name that no collection has.
    static ItemCollection GetCollection(const ItemDefinition& definition);

    // --- Kinds ---

    static bool IsSkin(const ItemDefinition& definition) {
        return definition.Id >= 1000 && definition.Id < 299'001;
    }
    static bool IsCase(InventoryItemId id) { return int(id) >= 300 && int(id) < 400; }
    static bool IsCase(const ItemDefinition& definition) { return IsCase(InventoryItemId(definition.Id)); }
    static bool IsBox(InventoryItemId id) { return int(id) >= 400 && int(id) < 500; }
    static bool IsBox(const ItemDefinition& definition) { return IsBox(InventoryItemId(definition.Id)); }

    // --- Owned items ---

    static bool IsEquipped(const Brannic::InventoryItem& item) {
        return item.Flags() == InventoryItemState::Equipped;
    }
    static bool IsNew(const Brannic::InventoryItem& item) { return item.Flags() == InventoryItemState::New; }
    /// Whether it may be offered as an ingredient.
    static bool CanCraft(const ItemDefinition&) { return true; }
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

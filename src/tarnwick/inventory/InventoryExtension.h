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
    /// The numbers of cases end where those of boxes begin.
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
    /// Whether it may be offered as an ingredient.
    static bool CanCraft(const ItemDefinition&) { return true; }
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

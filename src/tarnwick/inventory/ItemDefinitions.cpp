#include "tarnwick/inventory/ItemDefinitions.h"

#include "tarnwick/inventory/InventoryExtension.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(CollectionDefinition, _collectionId, _displayName, _image)
FIELDS(InventoryItemDefintion, _id, _displayName, _collectionDefinition, _previewImage)
FIELDS(SkinDefinition, _weaponId)
FIELDS(CaseDefinition)
FIELDS(BadgeDefintion, _sprite)
FIELDS(InventorySettings, _commonColor, _uncommonColor, _rareColor, _epicColor, _legendaryColor, _arcaneColor,
       _caseColor, _boxColor)

bool CaseDefinition::IsBox() const {
    return Id() >= InventoryExtension::FirstBox;
}

const Color& InventorySettings::GetRarityColor(ItemRarity rarity) const {
    switch (rarity) {
        case ItemRarity::Common:
            return _commonColor;
        case ItemRarity::Uncommon:
            return _uncommonColor;
        case ItemRarity::Rare:
            return _rareColor;
        case ItemRarity::Epic:
            return _epicColor;
        case ItemRarity::Legendary:
            return _legendaryColor;
        case ItemRarity::Arcane:
            return _arcaneColor;
        default:
            return Color::Clear;
    }
}

const Color& InventorySettings::GetBadgeRarityColor(BadgeRarity rarity) const {
    const auto same = ItemRarity(rarity);
    return same == ItemRarity::Common ? Color::Clear : GetRarityColor(same);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

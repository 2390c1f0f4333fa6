#pragma once

#include "engine/drawing/Sprite.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/inventory/ItemKinds.h"
#include "tarnwick/inventory/ItemRarity.h"
#include "tarnwick/inventory/WeaponId.h"

/// What the game itself knows about its items: assets/Items/. Their rarity and price are in SkerrInventory.
namespace Vornhelm::Tarnwick::Main::Inventory {

class CollectionDefinition : public Asset {
    REFLECTED(CollectionDefinition, Asset)

  public:
    ItemCollection CollectionId() const { return _collectionId; }
    const std::string& DisplayName() const { return _displayName; }
    const AssetRef<Sprite>& Image() const { return _image; }

  private:
    ItemCollection _collectionId = ItemCollection::None;
    std::string _displayName;
    AssetRef<Sprite> _image;
};

/// The base of all items' definitions.
class InventoryItemDefintion : public Asset {
    REFLECTED(InventoryItemDefintion, Asset)

  public:
    InventoryItemId Id() const { return _id; }
    const std::string& DisplayName() const { return _displayName; }
    const AssetRef<Inventory::CollectionDefinition>& CollectionDefinition() const {
        return _collectionDefinition;
    }
    const AssetRef<Sprite>& PreviewImage() const { return _previewImage; }

  private:
    InventoryItemId _id = InventoryItemId::None;
    std::string _displayName;
    AssetRef<Inventory::CollectionDefinition> _collectionDefinition;
    AssetRef<Sprite> _previewImage;
};

class SkinDefinition : public InventoryItemDefintion {
    REFLECTED(SkinDefinition, InventoryItemDefintion)

  public:
    /// The weapon that the skin is for.
    Tarnwick::Inventory::WeaponId WeaponId() const { return _weaponId; }

  private:
    Tarnwick::Inventory::WeaponId _weaponId{};
};

/// A case or a box.
class CaseDefinition : public InventoryItemDefintion {
    REFLECTED(CaseDefinition, InventoryItemDefintion)

  public:
    bool IsBox() const;
};

class BadgeDefintion : public InventoryItemDefintion {
    REFLECTED(BadgeDefintion, InventoryItemDefintion)

  public:
    /// As shown in profiles and lists of players.
    const AssetRef<Sprite>& GetSprite() const { return _sprite; }

  private:
    AssetRef<Sprite> _sprite;
};

/// The colours of items: assets/Settings/Inventory/InventorySettings.yaml.
class InventorySettings : public Asset {
    REFLECTED(InventorySettings, Asset)

  public:
    /// Returns Clear for None.
    const Color& GetRarityColor(ItemRarity rarity) const;
    const Color& GetBadgeRarityColor(BadgeRarity rarity) const;
    const Color& CaseColor() const { return _caseColor; }
    const Color& BoxColor() const { return _boxColor; }

  private:
    Color _commonColor, _uncommonColor, _rareColor, _epicColor, _legendaryColor, _arcaneColor, _caseColor,
        _boxColor;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

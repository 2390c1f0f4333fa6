#include "tarnwick/main/inventory/InventoryItemView.h"

#include <algorithm>

#include "tarnwick/ui/AudioManager.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(InventoryItemView, _image, _colorPanel, _nameText)
FIELDS(SkinItemView, _newMarker, _equippedMarker)
FIELDS(ShopItemView, _coinsColor, _goldColor, _coinsSprite, _goldSprite, _priceText, _currenctyTypeImage)

void InventoryItemView::SetDefinition(const ItemDefinition& definition) {
    const InventoryManager& manager = *InventoryManager::Instance();
    SetColor(manager.GetItemColor(definition));
    SetName(manager.GetItemName(definition));
    SetIcon(manager.GetPreviewImage(definition));
}

void InventoryItemView::SetIcon(const AssetRef<Sprite>& sprite) {
    _image->SetSprite(sprite);
    if (!sprite) return;
    RectTransform& place = *_image->GetTransform()->AsRectangle();
    if (_availableSize == Vector2{}) _availableSize = place.Size();
    const Vector2 size = sprite->Rectangle().Size();
    place.SetSize(size * std::min(_availableSize.x / size.x, _availableSize.y / size.y));
}

void InventoryItemView::OnPointerClick(const PointerEvent& event) {
    if (_clicked) _clicked(event);
    AudioManager::Instance()->PlayClick();
}

void SkinItemView::SetItem(const Brannic::InventoryItem& item) {
    SetDefinition(*item.Definition());
    SetEquipped(InventoryExtension::IsEquipped(item));
    SetNew(InventoryExtension::IsNew(item));
}

void ShopItemView::SetCurrency(CurrencyType currency) {
    const bool isCoins = currency == CurrencyType::Coins;
    _currenctyTypeImage->SetSprite(isCoins ? _coinsSprite : _goldSprite);
    _priceText->SetColor(isCoins ? _coinsColor : _goldColor);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

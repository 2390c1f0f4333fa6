#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/PointerEvent.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// A tile with an item's picture, name and colour.
class InventoryItemView : public View, public PointerClickListener {
    REFLECTED(InventoryItemView, View)

  public:
    using ItemDefinition = Brannic::ItemDefinition;

    void SetDefinition(const ItemDefinition& definition);

    std::string Name() const { return _nameText->Text(); }
    void SetName(std::string name) { _nameText->SetText(std::move(name)); }
    const Engine::Color& Color() const { return _colorPanel->GetColor(); }
    void SetColor(const Engine::Color& color) { _colorPanel->SetColor(color); }
    const Ref<Engine::Image>& Image() const { return _image; }
    /// Shows the sprite as large as possible, in its own proportions.
    void SetIcon(const AssetRef<Sprite>& sprite);

    const Action<const PointerEvent&>& Clicked() const { return _clicked; }
    void SetClicked(Action<const PointerEvent&> clicked) { _clicked = std::move(clicked); }
    void OnPointerClick(const PointerEvent& event) override;

  private:
    /// Its size in the scene file is the space available for pictures.
    Ref<Engine::Image> _image;
    Ref<Engine::Image> _colorPanel;
    Ref<Label> _nameText;

    Vector2 _availableSize;
    Action<const PointerEvent&> _clicked;
};

/// An item that the player owns.
class SkinItemView : public InventoryItemView {
    REFLECTED(SkinItemView, InventoryItemView)

  public:
    void SetItem(const Brannic::InventoryItem& item);
    void SetNew(bool isNew) { _newMarker->SetActive(isNew); }
    void SetEquipped(bool isEquipped) { _equippedMarker->SetActive(isEquipped); }

  private:
    Ref<SceneObject> _newMarker;
    Ref<SceneObject> _equippedMarker;
};

/// An item that can be bought.
class ShopItemView : public InventoryItemView {
    REFLECTED(ShopItemView, InventoryItemView)

  public:
    void SetPrice(std::int64_t price) { _priceText->SetText(Engine::ToText(price)); }
    void SetCurrency(CurrencyType currency);

  private:
    Engine::Color _coinsColor, _goldColor;
    AssetRef<Sprite> _coinsSprite, _goldSprite;
    Ref<Label> _priceText;
    Ref<Engine::Image> _currenctyTypeImage;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

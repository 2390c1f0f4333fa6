#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// A medal on the medals screen.
class MedalItemView : public View {
    REFLECTED(MedalItemView, View)

  public:
    InventoryItemId Id() const { return _id; }
    /// A medal that is neither owned nor available is locked.
    void SetState(bool isOwned, bool isAvailable, bool isSelected);

    const Action<InventoryItemId>& Clicked() const { return _clicked; }
    void SetClicked(Action<InventoryItemId> clicked) { _clicked = std::move(clicked); }

  protected:
    void WhenCreated() override;

  private:
    InventoryItemId _id = InventoryItemId::None;
    Color _boughtBackgroundColor, _boughtLineColor, _boughtImageColor, _boughtTextColor;
    Color _normalBackgroundColor, _normalLineColor, _normalImageColor, _normalTextColor;
    Color _selectedBackgroundColor, _selectedLineColor;
    Ref<Image> _backgroundImage, _lineImage, _medalImage, _unlockImage;
    Ref<Label> _medalText;

    Action<InventoryItemId> _clicked;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

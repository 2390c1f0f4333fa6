#include "tarnwick/main/inventory/MedalItemView.h"

#include "engine/canvas/Button.h"
#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(MedalItemView, _id, _boughtBackgroundColor, _boughtLineColor, _boughtImageColor, _boughtTextColor,
       _normalBackgroundColor, _normalLineColor, _normalImageColor, _normalTextColor,
       _selectedBackgroundColor, _selectedLineColor, _backgroundImage, _lineImage, _medalImage, _unlockImage,
       _medalText)

void MedalItemView::WhenCreated() {
    const Ref<Button> button = ComponentExtensions::GetRequiredComponent<Button>(Ref(this));
    button->Clicked().Add(Action<>(this, [this] {
        if (_clicked) _clicked(_id);
    }));
}

void MedalItemView::SetState(bool isOwned, bool isAvailable, bool isSelected) {
    _medalImage->SetColor(isOwned ? _boughtImageColor : _normalImageColor);
    _medalText->SetColor(isOwned ? _boughtTextColor : _normalTextColor);
    _unlockImage->GetObject()->SetActive(!isOwned && !isAvailable);

    const Color& background = isOwned ? _boughtBackgroundColor : _normalBackgroundColor;
    const Color& line = isOwned ? _boughtLineColor : _normalLineColor;
    _backgroundImage->SetColor(isSelected ? _selectedBackgroundColor : background);
    _lineImage->SetColor(isSelected ? _selectedLineColor : line);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

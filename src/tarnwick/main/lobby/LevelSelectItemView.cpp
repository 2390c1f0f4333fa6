#include "tarnwick/main/lobby/LevelSelectItemView.h"

#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

FIELDS(LevelSelectItemView, _levelNameText, _levelPreviewImage, _detailsImage, _selectedColor,
       _unselectedColor, _checkmarkImage)

void LevelSelectItemView::WhenCreated() {
    ComponentExtensions::GetRequiredComponent<Button>(GetObject())
        ->Clicked()
        .Add(this, &LevelSelectItemView::Toggle);
}

void LevelSelectItemView::Bind(const Level::LevelRef& level, bool isTicked, ToggledHandler handler) {
    if (!level) throw ArgumentNullError("there is no level to show");
    if (!handler) throw ArgumentNullError("there is no handler for the level's checkbox");
    _levelNameText->SetText(level->GetDisplayName());
    _levelPreviewImage->SetSprite(level->GetPreviewImage());
    SetTicked(isTicked);
    _handler = std::move(handler);
}

void LevelSelectItemView::Toggle() {
    const bool isTicked = !_checkmarkImage->GetObject()->IsActive();
    SetTicked(isTicked);
    _handler(isTicked);
}

void LevelSelectItemView::SetTicked(bool isTicked) {
    _checkmarkImage->GetObject()->SetActive(isTicked);
    _detailsImage->SetColor(isTicked ? _selectedColor : _unselectedColor);
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby

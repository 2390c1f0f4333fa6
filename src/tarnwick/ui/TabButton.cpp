#include "tarnwick/ui/TabButton.h"

#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(TabButton)
FIELDS(SimpleTabButton, _image, _text, _selectedColor, _unselectedColor, _notificationCountText)

void SimpleTabButton::SetSelected(bool isSelected) {
    if (_image) _image->SetEnabled(!isSelected);
    if (_text) _text->SetColor(isSelected ? _selectedColor : _unselectedColor);
}

void SimpleTabButton::SetBadgeCount(int count) {
    if (!_notificationCountText) return;
    _notificationCountText->GetTransform()->Parent()->GetObject()->SetActive(count > 0);
    _notificationCountText->SetText(Engine::ToText(count));
}

Ref<Engine::Button> SimpleTabButton::Button() const {
    return ComponentExtensions::GetRequiredComponent<Engine::Button>(GetObject());
}

}  // namespace Vornhelm::Tarnwick::UI

#include "tarnwick/main/sidebar/SidebarButtons.h"

#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::Main::Sidebar {

FIELDS(SidebarButton, _glowImage, _iconImage, _sprite, _selectedSprite, _notificationIconColor,
       _notificationText)
FIELDS(SidebarMessagesButton, _button, _buttonWithNotification, _notificationCountText)

void SidebarButton::WhenCreated() {
    _initialIconColor = _iconImage->GetColor();
}

void SidebarButton::SetSelected(bool isSelected) {
    _iconImage->SetSprite(isSelected ? _selectedSprite : _sprite);
    _glowImage->SetColor(isSelected ? Color::White : Color::Clear);
}

void SidebarButton::SetBadgeCount(int count) {
    if (!_notificationText) return;
    _notificationText->GetObject()->SetActive(count > 0);
    _notificationText->SetText(Engine::ToText(count));
    _iconImage->SetColor(count > 0 ? _notificationIconColor : _initialIconColor);
}

Ref<Engine::Button> SidebarButton::Button() const {
    return ComponentExtensions::GetRequiredComponent<Engine::Button>(GetObject());
}

void SidebarMessagesButton::SetBadgeCount(int count) {
    _button->SetActive(count < 1);
    _buttonWithNotification->SetActive(count > 0);
    if (count > 0) _notificationCountText->SetText(Engine::ToText(count));
}

Ref<Engine::Button> SidebarMessagesButton::Button() const {
    return ComponentExtensions::GetRequiredComponent<Engine::Button>(GetObject());
}

}  // namespace Vornhelm::Tarnwick::Main::Sidebar

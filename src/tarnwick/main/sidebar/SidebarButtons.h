#pragma once

#include "tarnwick/ui/TabButton.h"

namespace Vornhelm::Tarnwick::Main::Sidebar {

/// An icon that glows while its tab is selected, with the number of new things.
class SidebarButton : public TabButton {
    REFLECTED(SidebarButton, TabButton)

  public:
    void SetSelected(bool isSelected) override;
    void SetBadgeCount(int count) override;
    Ref<Engine::Button> Button() const override;

  protected:
    void WhenCreated() override;

  private:
    Ref<Image> _glowImage;
    Ref<Image> _iconImage;
    AssetRef<Sprite> _sprite;
    AssetRef<Sprite> _selectedSprite;
    /// The icon's colour while something is new.
    Color _notificationIconColor;
    /// May be missing.
    Ref<Label> _notificationText;

    Color _initialIconColor;
};

/// Looks different while there are unread messages. It is never selected, because its tab opens over the
/// others.
class SidebarMessagesButton : public TabButton {
    REFLECTED(SidebarMessagesButton, TabButton)

  public:
    void SetSelected(bool) override {}
    void SetBadgeCount(int count) override;
    Ref<Engine::Button> Button() const override;

  private:
    Ref<SceneObject> _button;
    Ref<SceneObject> _buttonWithNotification;
    Ref<Label> _notificationCountText;
};

}  // namespace Vornhelm::Tarnwick::Main::Sidebar

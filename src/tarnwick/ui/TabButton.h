#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

/// The button of a tab on a tab bar.
class TabButton : public View {
    REFLECTED(TabButton, View)

  public:
    virtual void SetSelected(bool isSelected) = 0;
    /// Shows how many new things there are on the tab, or nothing for 0.
    virtual void SetBadgeCount(int count) = 0;
    /// Returns the button that selects the tab.
    virtual Ref<Engine::Button> Button() const = 0;
};

/// The usual button. Its image and texts may be missing.
class SimpleTabButton : public TabButton {
    REFLECTED(SimpleTabButton, TabButton)

  public:
    void SetSelected(bool isSelected) override;
    void SetBadgeCount(int count) override;
    Ref<Engine::Button> Button() const override;

  private:
    /// Visible while the tab is not selected.
    Ref<Image> _image;
    Ref<Label> _text;
    Color _selectedColor;
    Color _unselectedColor;
    /// Its parent is the badge.
    Ref<Label> _notificationCountText;
};

}  // namespace Vornhelm::Tarnwick::UI

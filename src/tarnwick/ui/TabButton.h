#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

/// Stands for one tab on a tab bar.
class TabButton : public View {
    REFLECTED(TabButton, View)

  public:
    virtual void SetSelected(bool isSelected) = 0;
    /// How much is new on the tab; 0 shows nothing.
    virtual void SetBadgeCount(int count) = 0;
    /// What selects the tab.
    virtual Ref<Engine::Button> Button() const = 0;
};

/// The usual one. Each of its parts may be missing.
class SimpleTabButton : public TabButton {
    REFLECTED(SimpleTabButton, TabButton)

  public:
    void SetSelected(bool isSelected) override;
    void SetBadgeCount(int count) override;
    Ref<Engine::Button> Button() const override;

  private:
    /// Seen while the tab is not selected.
    Ref<Image> _image;
    Ref<Label> _text;
    Color _selectedColor;
    Color _unselectedColor;
    /// Its parent is the badge.
    Ref<Label> _notificationCountText;
};

}  // namespace Vornhelm::Tarnwick::UI

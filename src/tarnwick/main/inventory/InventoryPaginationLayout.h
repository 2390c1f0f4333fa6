#pragma once

#include <memory>

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The dot for one page.
class InventoryPaginationElement : public View {
    REFLECTED(InventoryPaginationElement, View)

  public:
    void SetSelected(bool isSelected) { _image->SetColor(isSelected ? _selectedColor : _defaultColor); }
    void SetClicked(Action<> clicked) { _clicked = std::move(clicked); }

  protected:
    void WhenCreated() override;

  private:
    Ref<Image> _image;
    Ref<Button> _button;
    Color _defaultColor, _selectedColor;
    Action<> _clicked;
};

/// A row of dots that shows which page is open, and leads to the others.
class InventoryPaginationLayout : public View {
    REFLECTED(InventoryPaginationLayout, View)

  public:
    /// Pages beyond `_maxPageCount` have no dot.
    void SetPages(int count, int current);
    void SetPageSelected(Action<int> selected) { _pageSelected = std::move(selected); }

  protected:
    void WhenCreated() override;

  private:
    Ref<InventoryPaginationElement> _template;
    int _maxPageCount = 30;
    std::unique_ptr<ViewPool<InventoryPaginationElement>> _dots;
    Action<int> _pageSelected;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

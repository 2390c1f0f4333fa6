#include "tarnwick/main/inventory/InventoryPaginationLayout.h"

#include <algorithm>

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(InventoryPaginationElement, _image, _button, _defaultColor, _selectedColor)
FIELDS(InventoryPaginationLayout, _template, _maxPageCount)

void InventoryPaginationElement::WhenCreated() {
    _button->Clicked().Add(Action<>(this, [this] {
        if (_clicked) _clicked();
    }));
}

void InventoryPaginationLayout::WhenCreated() {
    _dots = std::make_unique<ViewPool<InventoryPaginationElement>>(_template, _maxPageCount);
    const auto& dots = _dots->Take(_maxPageCount);
    for (int i = 0; i < _maxPageCount; i++) {
        dots[std::size_t(i)]->SetClicked(Action<>(this, [this, i] {
            if (_pageSelected) _pageSelected(i);
        }));
    }
    _dots->Clear();
}

void InventoryPaginationLayout::SetPages(int count, int current) {
    int page = 0;
    for (const auto& dot : _dots->Take(std::min(count, _maxPageCount))) dot->SetSelected(page++ == current);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory

#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "engine/canvas/Button.h"
#include "engine/canvas/LayoutGroup.h"
#include "tarnwick/main/inventory/InventoryItemView.h"
#include "tarnwick/main/inventory/InventoryPaginationLayout.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/ui/TabController.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Shows items as pages of tiles:
///
///     class ShopTabController : public InventoryBaseTabController<ShopTabController, ShopItemView,
///     DefinitionRef>
///
/// Each subclass defines its items, how a tile shows one, and what a tap on it does.
template <class T, class TV, class TM>
class InventoryBaseTabController : public TabController<T> {
    using Base = TabController<T>;
    REFLECTED_TEMPLATE(InventoryBaseTabController, Base, _layoutGroup, _template, _itemsCounter, _nextButton,
                       _previousButton, _paginationLayout)

  public:
    void Init() override {
        Base::Init();
        const int columns = FitColumns();
        _viewPool = std::make_unique<ViewPool<TV>>(_template, std::max(1, RowsPerPage()) * columns);
        BindViews(*_viewPool);
        _nextButton->Clicked().Add(this, &InventoryBaseTabController::NextPage);
        _previousButton->Clicked().Add(this, &InventoryBaseTabController::PreviousPage);
        _paginationLayout->SetPageSelected({this, &InventoryBaseTabController::SetPage});
    }

    // --- Pages, counted from 0 ---

    int Page() const { return _page; }
    int PageSize() const { return _pageSize; }
    bool HasNextPage() const { return PageSize() * (_page + 1) < ItemCount(); }
    bool HasPreviousPage() const { return _page > 0; }
    void NextPage() {
        if (!HasNextPage()) throw InvalidOperationError("there is no page after the last one");
        SetPage(_page + 1);
    }
    void PreviousPage() {
        if (!HasPreviousPage()) throw InvalidOperationError("there is no page before the first one");
        SetPage(_page - 1);
    }
    /// A page after the last one is empty.
    void SetPage(int page) {
        _page = page;
        Redraw();
    }

    // --- Contents ---

    /// Fetches the items again, and stays on the current page as long as it exists.
    void Reload() {
        _gridHeight = GridSize().y;
        // If the window has become narrower since Init, more rows may fit than there are tiles for.
        _pageSize = std::min(_viewPool->Capacity(), std::max(1, RowsPerPage()) * _layoutGroup->Columns());
        _items = GetItems();
        while (_page > 0 && _page * PageSize() >= ItemCount()) _page--;
        Redraw();
    }
    /// Shows the same items in their current state.
    void Redraw() {
        const int start = _page * PageSize(), end = std::min(start + PageSize(), ItemCount());
        _paginationLayout->SetPages((ItemCount() + PageSize() - 1) / PageSize(), _page);
        _itemsCounter->SetText(Format(*LocalizationTerms::Inventory::Text4(), ItemCount()));
        _viewPool->Rewind();
        for (int i = start; i < end; i++) BindItem(_viewPool->Next(), _items[std::size_t(i)]);
        _viewPool->HideRest();
        _nextButton->SetInteractable(HasNextPage());
        _previousButton->SetInteractable(HasPreviousPage());
    }

  protected:
    virtual std::vector<TM> GetItems() = 0;
    virtual void BindItem(const Ref<TV>& view, const TM& item) = 0;
    virtual void OnItemClicked(const Ref<TV>& view, const TM& item, const PointerEvent& event) = 0;

    /// Called once, with all tiles that will ever exist.
    virtual void BindViews(ViewPool<TV>& pool) {
        const auto& views = pool.Take(pool.Capacity());
        for (int i = 0; i < pool.Capacity(); i++) {
            const Ref<TV> view = views[std::size_t(i)];
            view->GetObject()->SetName("Item" + Engine::ToText(i));
            view->SetClicked(Action<const PointerEvent&>(this, [this, view, i](const PointerEvent& event) {
                const int index = _page * PageSize() + i;
                if (index >= ItemCount()) return;
                const TM item = _items[std::size_t(index)];  // a copy: the list may change during the call
                OnItemClicked(view, item, event);
            }));
        }
        pool.Clear();
    }
    /// Returns how many rows fit, and centres them vertically.
    virtual int RowsPerPage() {
        const float pitch = _layoutGroup->CellSize().y + _layoutGroup->Spacing().y;
        const float height = GridSize().y + _layoutGroup->Spacing().y;  // no spacing after the last row
        const int rows = int(height / pitch);
        _layoutGroup->SetTopInset(std::max(0.0f, (height - float(rows) * pitch) / 2));
        return rows;
    }

    void OnOpen() override {
        _page = 0;
        Reload();
    }
    void OnClose() override { _viewPool->Clear(); }
    void EachFrame() override {
        if (this->IsOpened() && GridSize().y != _gridHeight) Reload();
    }

  private:
    int ItemCount() const { return int(_items.size()); }
    Vector2 GridSize() const { return _layoutGroup->GetTransform()->AsRectangle()->Size(); }

    /// If the grid has no fixed number of columns, it gets as many as fit on this screen, and its tiles
    /// become a little wider to fill the row.
    int FitColumns() {
        GridLayoutGroup& grid = *_layoutGroup;
        if (grid.Columns() > 0) return grid.Columns();
        const float width = GridSize().x + grid.Spacing().x;
        const int columns = std::max(1, int(width / (grid.CellSize().x + grid.Spacing().x)));
        grid.SetColumns(columns);
        grid.SetCellSize({0, grid.CellSize().y});  // the tiles share the row's width
        return columns;
    }

    Ref<GridLayoutGroup> _layoutGroup;
    Ref<TV> _template;
    Ref<Label> _itemsCounter;
    Ref<Button> _nextButton, _previousButton;
    Ref<InventoryPaginationLayout> _paginationLayout;

    std::unique_ptr<ViewPool<TV>> _viewPool;
    int _page = 0;
    int _pageSize = 1;
    float _gridHeight = 0;  // for which _pageSize was computed
    std::vector<TM> _items;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory

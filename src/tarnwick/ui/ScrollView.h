#pragma once

#include <algorithm>
#include <deque>
#include <vector>

#include "engine/canvas/LayoutGroup.h"
#include "engine/canvas/ScrollArea.h"
#include "engine/math/Numbers.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/ui/ScrollViewRow.h"
#include "tarnwick/ui/TextView.h"

namespace Vornhelm::Tarnwick::UI {

/// A list of any length that needs only a few rows. Rows that leave the area at one end return at the other,
/// with the models that belong there, and two spacers take up the height of everything that is not shown. One
/// model may be selected.
///
/// TV is a row's view, and TM what it shows: `class FriendsList : public ScrollView<FriendRow, FriendRef>`.
template <class TV, class TM>
class ScrollView : public View {
    REFLECTED_TEMPLATE(ScrollView, View, _poolSize, _rowTemplate, _emptyView)

  public:
    /// A row, and what it shows. A hidden row may still have the model that it showed last.
    struct RowSlot {
        int Index = -1;  // of the model; -1 if it has none
        Ref<TV> View;
        TM Model{};
        bool IsSelected = false;
    };

    // --- Contents ---

    /// Replaces all models and scrolls to the top.
    void SetItems(std::vector<TM> items) {
        ReplaceModels(std::move(items));
        ScrollToTop();
        Refresh(true);
    }
    /// Replaces all models. Keeps the scroll position, unless the new list ends before it. The model at
    /// selectedIndex becomes the selected one, even if no row shows it.
    void SetItemsKeepPosition(std::vector<TM> items, int selectedIndex = -1) {
        ReplaceModels(std::move(items));
        if (_firstIndex >= Count()) ScrollToTop();
        ResetRows();
        _selectedIndex = selectedIndex;
        Refresh(false);
    }
    /// Keeps the scroll position and the selection.
    void AppendItems(const std::vector<TM>& items) {
        _models.insert(_models.end(), items.begin(), items.end());
        Refresh(false);
    }
    /// Removes `count` models from `start` on, or as many as there are, and adds the items at the end of the
    /// list.
    void ReplaceRange(const std::vector<TM>& items, int start, int count) {
        if (start < 0 || start > Count() || count < 0) {
            throw ArgumentError(
                Format("cannot replace {0} items from index {1} in a list of {2}", count, start, Count()));
        }
        const auto first = _models.begin() + start;
        _models.erase(first, first + std::min(count, Count() - start));
        _models.insert(_models.end(), items.begin(), items.end());
        Refresh(true);
    }
    /// Updates the row of a model that has changed.
    void RefreshItem(const TM& model) {
        for (RowSlot& slot : _slots) {
            if (slot.Index >= 0 && slot.Model == model) BindRow(slot);
        }
    }

    /// Returns the text that an empty list shows: a general one in the current language, unless one has been
    /// set. A new text appears with the next change of the list.
    std::optional<std::string> EmptyText() const {
        return _emptyText ? _emptyText : LocalizationTerms::Common::EmptyList();
    }
    void SetEmptyText(std::optional<std::string> text) { _emptyText = std::move(text); }

    // --- Selection ---

    /// Selects the item, as a tap on its row does. Does nothing if no row has the item.
    void SelectIndex(int index) {
        for (RowSlot& slot : _slots) {
            if (slot.Index == index && index >= 0) return Select(slot, nullptr);
        }
    }
    /// Returns -1 if nothing is selected.
    int SelectedIndex() const { return _selectedIndex; }
    /// Returns null if nothing is selected, or if no row has the selected item.
    RowSlot* SelectedRow() {
        for (RowSlot& slot : _slots) {
            if (_selectedIndex >= 0 && slot.Index == _selectedIndex) return &slot;
        }
        return nullptr;
    }
    const Action<const TM&>& ItemSelected() const { return _itemSelected; }
    void SetItemSelected(Action<const TM&> action) { _itemSelected = std::move(action); }
    const Action<const TM&>& ItemDeselected() const { return _itemDeselected; }
    void SetItemDeselected(Action<const TM&> action) { _itemDeselected = std::move(action); }

    // --- Parts ---

    /// Returns the rows in their order on the screen.
    std::vector<RowSlot> GetRows() const { return {_slots.begin(), _slots.end()}; }
    const Ref<TextView>& EmptyView() const { return _emptyView; }

    /// Gives each row the model that belongs there. Rows that already show theirs are left alone.
    void BindRows() {
        _activeRows = 0;
        for (size_t i = 0; i < _slots.size(); i++) {
            RowSlot& slot = _slots[i];
            const int index = _firstIndex + int(i);
            const bool isUsed = index < Count();
            slot.View->GetObject()->SetActive(isUsed);
            if (!isUsed) continue;
            _activeRows++;
            if (index == slot.Index) continue;
            slot.Index = index;
            slot.Model = _models[size_t(index)];
            slot.IsSelected = index == _selectedIndex;
            BindRow(slot);
        }
    }

  protected:
    // --- For derived lists ---

    /// Shows slot.Model in slot.View.
    virtual void BindRow(RowSlot& slot) = 0;
    /// These show the row as selected, or not. The event is null if code has selected it.
    virtual void OnRowSelected(RowSlot& slot, const PointerEvent* event) = 0;
    virtual void OnRowDeselected(RowSlot& slot) = 0;

    // --- Inner workings; overrides call the base ---

    /// Creates the rows. Later calls do nothing.
    virtual void Initialize();
    virtual void OnScrolled(Vector2 position);
    /// Called when the index of the first row has changed by `delta`, and with 0 when more rows are needed.
    virtual void ShiftRows(int delta);
    void WhenCreated() override { Initialize(); }
    void EachFrame() override {
        if (!_models.empty() && LacksRows()) ShiftRows(0);  // the window has become taller
    }

    bool IsInitialized() const { return _isInitialized; }
    /// Whether there is nothing below the last row.
    bool IsAtEnd() const { return _bottomSpacer && Approximately(_bottomSpacer->Height(), 0); }

  private:
    int Count() const { return int(_models.size()); }
    void ReplaceModels(std::vector<TM> items) { _models = std::move(items); }
    /// Whether the area needs more rows, as in a tall window.
    bool LacksRows() const {
        return _pitch > 0 && float(_slots.size()) < RectangleOf(*_area).Height() / _pitch + 3;
    }
    void AddRow();
    void Refresh(bool resets);
    void ResetRows();
    void ScrollToTop();
    Ref<RectTransform> MakeSpacer(const char* name);
    void SizeSpacers();
    void ShowEmptyView();
    void Select(RowSlot& slot, const PointerEvent* event);

    /// The initial number of rows: those that fit into the area, and three more. A taller area gets more.
    int _poolSize = 0;
    Ref<TV> _rowTemplate;
    Ref<TextView> _emptyView;

    Ref<ScrollArea> _area;
    Ref<VerticalLayoutGroup> _layout;
    Ref<RectTransform> _content;
    Ref<RectTransform> _topSpacer, _bottomSpacer;
    int _spacerPlace = 0;  // among the content's children
    float _pitch = 0;      // from one row to the next

    std::vector<TM> _models;
    std::deque<RowSlot> _slots;  // in the order on the screen; adding rows does not move them in memory
    int _firstIndex = 0;         // the model of the first row
    int _activeRows = 0;
    int _selectedIndex = -1;
    bool _isInitialized = false;
    std::optional<std::string> _emptyText;
    Action<const TM&> _itemSelected, _itemDeselected;
};

template <class TV, class TM>
void ScrollView<TV, TM>::Initialize() {
    if (_isInitialized) return;
    const auto self = Ref(this);
    _area = ComponentExtensions::GetRequiredComponent<ScrollArea>(self);
    _layout = ComponentExtensions::GetRequiredComponent<VerticalLayoutGroup>(_area->Content());
    _content = _area->Content();

    _spacerPlace = _content->ChildCount();
    for (const Ref<Transform>& child : _content->Children()) child->GetObject()->SetActive(false);
    Vector4 margins = _layout->Margins();
    margins.y = margins.w = 0;
    _layout->SetMargins(margins);

    _rowTemplate->GetObject()->SetActive(false);
    _pitch = RectangleOf(*_rowTemplate).Height() + _layout->Spacing();
    for (int i = 0; i < _poolSize; i++) AddRow();
    _emptyText.reset();
    ShowEmptyView();
    Localization::LanguageChanged().Add(Action<>(this, [this] { _emptyView->SetText(EmptyText()); }));
    _area->Changed().Add(Action<Vector2>(this, [this](Vector2 position) { OnScrolled(position); }));
    _isInitialized = true;
}

template <class TV, class TM>
void ScrollView<TV, TM>::AddRow() {
    const Ref<TV> row = Copy(_rowTemplate, _rowTemplate->GetTransform()->Parent());
    const Ref<SceneObject> object = row->GetObject();
    object->SetActive(false);
    object->SetName(object->Name() + Engine::ToText(_slots.size()));
    if (_bottomSpacer) object->GetTransform()->SetSiblingIndex(_bottomSpacer->SiblingIndex());
    _slots.push_back({.View = row});
    object->template AddComponent<ScrollViewRow>()->SetClicked(
        Action<const PointerEvent&>(this, [this, row](const PointerEvent& event) {
            for (RowSlot& slot : _slots) {
                if (slot.View == row) return Select(slot, &event);
            }
        }));
}

template <class TV, class TM>
void ScrollView<TV, TM>::OnScrolled(Vector2) {
    // Two rows stay above the upper edge, so that fast scrolling shows no gap.
    const float passed = _pitch > 0 ? _content->OffsetMax().y / _pitch - 2 : 0;
    const int before = std::exchange(_firstIndex, std::max(0, ToInt32(passed)));
    if (_firstIndex != before) ShiftRows(_firstIndex - before);
}

template <class TV, class TM>
void ScrollView<TV, TM>::ShiftRows(int delta) {
    const int count = int(_slots.size());
    if (delta > 0 && delta < count) {
        std::rotate(_slots.begin(), _slots.begin() + delta, _slots.end());
        for (int i = count - delta; i < count; i++) {
            _slots[size_t(i)].View->GetTransform()->SetSiblingIndex(_bottomSpacer->SiblingIndex() - 1);
        }
    } else if (delta < 0 && -delta < count) {
        std::rotate(_slots.begin(), _slots.end() + delta, _slots.end());
        for (int i = -delta; i-- > 0;) {
            _slots[size_t(i)].View->GetTransform()->SetSiblingIndex(_topSpacer->SiblingIndex() + 1);
        }
    }
    Refresh(false);
}

template <class TV, class TM>
void ScrollView<TV, TM>::Refresh(bool resets) {
    if (resets) ResetRows();
    if (!_topSpacer) {
        _topSpacer = MakeSpacer("SpaceAbove");
        _topSpacer->SetSiblingIndex(_spacerPlace);
    }
    if (!_bottomSpacer) _bottomSpacer = MakeSpacer("SpaceBelow");
    while (LacksRows()) AddRow();
    BindRows();
    SizeSpacers();
    ShowEmptyView();
}

template <class TV, class TM>
void ScrollView<TV, TM>::ResetRows() {
    if (RowSlot* const selected = SelectedRow()) OnRowDeselected(*selected);
    _selectedIndex = -1;
    for (RowSlot& slot : _slots) slot = {.View = slot.View};
}

template <class TV, class TM>
void ScrollView<TV, TM>::ScrollToTop() {
    _area->SetVerticalPosition(1);
    _firstIndex = 0;
    LayoutGroup::Rebuild(*_content);
}

template <class TV, class TM>
Ref<RectTransform> ScrollView<TV, TM>::MakeSpacer(const char* name) {
    RectTransform* const spacer = SceneObject::Create(name, _content)->GetTransform()->AsRectangle();
    spacer->SetSize({1, 0});
    return spacer;
}

template <class TV, class TM>
void ScrollView<TV, TM>::SizeSpacers() {
    const float above = float(_firstIndex) * _pitch;
    const float below = float(Count() - _firstIndex - _activeRows) * _pitch;
    _topSpacer->SetSize({1, above});
    _bottomSpacer->SetSize({1, _activeRows < int(_slots.size()) ? 0 : below});
}

template <class TV, class TM>
void ScrollView<TV, TM>::ShowEmptyView() {
    if (!_models.empty()) return _emptyView->Hide();
    _emptyView->SetText(EmptyText());
    _emptyView->Show();
}

template <class TV, class TM>
void ScrollView<TV, TM>::Select(RowSlot& slot, const PointerEvent* event) {
    // Listeners may change the list, so they get copies of the models.
    if (RowSlot* const before = SelectedRow()) {
        const TM model = before->Model;
        OnRowDeselected(*before);
        before->IsSelected = false;
        if (_itemDeselected) _itemDeselected(model);
    }
    const TM model = slot.Model;
    slot.IsSelected = true;
    _selectedIndex = slot.Index;
    OnRowSelected(slot, event);
    if (_itemSelected) _itemSelected(model);
}

}  // namespace Vornhelm::Tarnwick::UI

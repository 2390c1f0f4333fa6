#include "engine/canvas/LayoutGroup.h"

#include <algorithm>

#include "engine/canvas/Graphic.h"

namespace Engine {

FIELDS(LayoutGroup, _margins, _fitsHeight)
FIELDS(VerticalLayoutGroup, _spacing)
FIELDS(GridLayoutGroup, _cellSize, _spacing, _columns, _alignment)

void LayoutGroup::Rebuild(RectTransform& place) {
    LayoutGroup* const layout = place._layout && place._layout->IsEnabled() ? place._layout : nullptr;
    // Runs for all canvases in every frame, so it allocates nothing unless there are children to place.
    const auto activeRectangle = [](Transform* child) {
        RectTransform* const rectangle = child->AsRectangle();
        return rectangle && rectangle->GetObject()->IsActiveSelf() ? rectangle : nullptr;
    };
    Children placed;
    if (layout) {
        for (Transform* child : place.ChildList()) {
            RectTransform* const rectangle = activeRectangle(child);
            if (rectangle && rectangle->_anchorMin.y == rectangle->_anchorMax.y) placed.push_back(rectangle);
        }
        layout->SizeChildren(placed);
    }
    for (Transform* child : place.ChildList()) {
        if (RectTransform* const rectangle = activeRectangle(child)) Rebuild(*rectangle);
    }
    if (place._graphic && place._graphic->IsEnabled()) place._graphic->FitRectangle();
    if (!layout) return;
    const float height = layout->PlaceChildren(placed);
    if (layout->_fitsHeight && height != place.Height()) place.SetHeight(height);
}

namespace {

/// Anchors a rectangle to its parent's upper left corner, or only to its upper edge, without resizing it.
void TieToTop(RectTransform& child, bool alsoToLeft) {
    const Vector2 min = child.AnchorMin(), max = child.AnchorMax();
    const Vector2 wantedMin{alsoToLeft ? 0 : min.x, 1}, wantedMax{alsoToLeft ? 0 : max.x, 1};
    if (min == wantedMin && max == wantedMax) return;
    const Vector2 size = child.Size();
    child.SetAnchors(wantedMin, wantedMax);
    child.SetSize(size);
}

void MoveTo(RectTransform& child, Vector2 position) {
    if (child.AnchoredPosition() != position) child.SetAnchoredPosition(position);
}

}  // namespace

float VerticalLayoutGroup::PlaceChildren(const Children& children) {
    float top = Margins().w;
    for (RectTransform* child : children) {
        TieToTop(*child, false);
        MoveTo(*child, {child->AnchoredPosition().x, -top - child->Height() * (1 - child->Pivot().y)});
        top += child->Height() + _spacing;
    }
    return top - (children.empty() ? 0 : _spacing) + Margins().y;
}

void GridLayoutGroup::SetTopInset(float inset) {
    Vector4 margins = Margins();
    margins.w = inset;
    SetMargins(margins);
}

int GridLayoutGroup::ColumnsFor(const Children& children) const {
    if (_columns > 0) return _columns;
    if (_cellSize.x <= 0) return std::max(1, int(children.size()));
    const float room = RectangleOf(*this).Width() - Margins().x - Margins().z;
    // On some screens, columns that fit exactly are too wide by a rounding error.
    return std::max(1, ToInt32((room + _spacing.x) / (_cellSize.x + _spacing.x) + 0.001f));
}

Vector2 GridLayoutGroup::CellFor(const Children& children) const {
    if (_cellSize.x > 0) return _cellSize;
    const float room = RectangleOf(*this).Width() - Margins().x - Margins().z;
    return {(room + _spacing.x) / float(ColumnsFor(children)) - _spacing.x, _cellSize.y};
}

void GridLayoutGroup::SizeChildren(const Children& children) {
    const Vector2 cell = CellFor(children);
    for (RectTransform* child : children) {
        TieToTop(*child, true);
        if (child->Size() != cell) child->SetSize(cell);
    }
}

float GridLayoutGroup::PlaceChildren(const Children& children) {
    const Vector2 cell = CellFor(children);
    const Vector2 pitch = cell + _spacing;
    const int columns = ColumnsFor(children);
    const float room = RectangleOf(*this).Width() - Margins().x - Margins().z;
    const int widest = std::min(columns, int(children.size()));  // so that a single button is centred
    const float slack = room - (float(widest) * pitch.x - _spacing.x);
    const float left = Margins().x + (_alignment == TextAlignment::Left     ? 0
                                      : _alignment == TextAlignment::Center ? slack / 2
                                                                            : slack);
    for (size_t i = 0; i < children.size(); i++) {
        RectTransform& child = *children[i];
        const Vector2 corner{left + float(int(i) % columns) * pitch.x,
                             -Margins().w - float(int(i) / columns) * pitch.y};
        MoveTo(child, corner + Vector2{child.Pivot().x * cell.x, (child.Pivot().y - 1) * cell.y});
    }
    const int rows = (int(children.size()) + columns - 1) / columns;
    return Margins().w + Margins().y + std::max(0.0f, float(rows) * pitch.y - _spacing.y);
}

}  // namespace Engine

#pragma once

#include <vector>

#include "engine/canvas/RectTransform.h"
#include "engine/drawing/TextLayout.h"

namespace Engine {

/// Base class of components that place the active children of their rectangle, in sibling order. They do so
/// in every frame, before it is drawn. Children whose height depends on that of the rectangle, such as a
/// background, are left alone.
class LayoutGroup : public Component {
    REFLECTED(LayoutGroup, Component)

  public:
    /// Space between the rectangle's edges and the children: left, bottom, right, top.
    const Vector4& Margins() const { return _margins; }
    void SetMargins(const Vector4& margins) { _margins = margins; }

    /// Whether the rectangle becomes as high as its children need. Scroll areas need this for their content.
    bool FitsHeight() const { return _fitsHeight; }
    void SetFitsHeight(bool fits) { _fitsHeight = fits; }

    /// Lays out a rectangle and everything below it immediately.
    static void Rebuild(RectTransform& place);

  protected:
    using Children = std::vector<RectTransform*>;
    /// Called first, for parents before their children, because the height of a text depends on its width.
    virtual void SizeChildren(const Children& children) {}
    /// Places the children and returns the height that they need, margins included.
    virtual float PlaceChildren(const Children& children) = 0;

    void WhenCreated() override { RectangleOf(*this)._layout = this; }
    void WhenDestroyed() override { RectangleOf(*this)._layout = nullptr; }

  private:
    Vector4 _margins;
    bool _fitsHeight = false;
};

/// Places children below each other. Their own anchors, not the margins, determine their left and right edges
/// and their width.
class VerticalLayoutGroup : public LayoutGroup {
    REFLECTED(VerticalLayoutGroup, LayoutGroup)

  public:
    float Spacing() const { return _spacing; }
    void SetSpacing(float spacing) { _spacing = spacing; }

  protected:
    float PlaceChildren(const Children& children) override;

  private:
    float _spacing = 0;
};

/// Places children in rows of equal cells, from the top left.
class GridLayoutGroup : public LayoutGroup {
    REFLECTED(GridLayoutGroup, LayoutGroup)

  public:
    /// With a width of 0, the columns share the available width.
    Vector2 CellSize() const { return _cellSize; }
    void SetCellSize(Vector2 size) { _cellSize = size; }
    Vector2 Spacing() const { return _spacing; }
    void SetSpacing(Vector2 spacing) { _spacing = spacing; }
    /// The space above the first row.
    float TopInset() const { return Margins().w; }
    void SetTopInset(float inset);
    /// 0 means as many as fit.
    int Columns() const { return _columns; }
    void SetColumns(int columns) { _columns = columns; }

  protected:
    void SizeChildren(const Children& children) override;
    float PlaceChildren(const Children& children) override;

  private:
    int ColumnsFor(const Children& children) const;
    Vector2 CellFor(const Children& children) const;

    Vector2 _cellSize{100, 100};
    Vector2 _spacing;
    int _columns = 0;
    TextAlignment _alignment = TextAlignment::Left;  // of the longest row within the rectangle
};

}  // namespace Engine

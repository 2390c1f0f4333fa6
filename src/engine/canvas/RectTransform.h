#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "engine/math/Rect.h"
#include "engine/scene/Transform.h"

namespace Engine {

class Canvas;
class CanvasGroup;
class ClipArea;
class Graphic;
class LayoutGroup;

/// The usual ways to tie a rectangle to its parent, for scene files. Its pivot lies at the same place.
enum class Dock : uint8_t {
    None,  // as the anchors say
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
    // As wide or high as the parent, along one of its sides or through its middle
    TopRow,
    MiddleRow,
    BottomRow,
    LeftColumn,
    MiddleColumn,
    RightColumn,
    Fill,
};
ENUM_NAMES(Dock, None, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight, TopRow,
           MiddleRow, BottomRow, LeftColumn, MiddleColumn, RightColumn, Fill)

/// A rectangle on a canvas, tied to the rectangle of its parent. New objects below one get one as well.
///
/// Two anchors name points of the parent, in parts of its size from the lower left. Where they fall together,
/// the rectangle keeps its size and its distance from that point; where they lie apart, it stretches with the
/// parent. Sizes and local positions are canvas units; positions in the world are pixels of the screen from
/// its bottom left. All values are right as soon as they are written, without waiting for any layout.
class RectTransform : public Transform {
    REFLECTED(RectTransform, Transform)

  public:
    // --- How it is tied to its parent ---

    Vector2 AnchorMin() const { return _anchorMin; }
    Vector2 AnchorMax() const { return _anchorMax; }
    /// The point, in parts of its own size, that positions name and about which it turns.
    Vector2 Pivot() const { return _pivot; }
    /// From the anchors' point to the pivot. Between two anchors the point lies where the pivot does in the
    /// rectangle.
    Vector2 AnchoredPosition() const { return _position; }
    /// How much larger it is than the space between its anchors; its size, where they fall together.
    Vector2 SizeOffset() const { return {_width, _height}; }
    /// From the lower anchor to its lower left corner, and from the upper anchor to its upper right one.
    Vector2 OffsetMin() const { return _position - Vector2::Scale(SizeOffset(), _pivot); }
    Vector2 OffsetMax() const { return OffsetMin() + SizeOffset(); }

    void SetAnchorMin(Vector2 anchor) { SetAnchors(anchor, _anchorMax); }
    void SetAnchorMax(Vector2 anchor) { SetAnchors(_anchorMin, anchor); }
    void SetAnchors(Vector2 min, Vector2 max);
    void SetPivot(Vector2 pivot);
    void SetAnchoredPosition(Vector2 position);
    void SetSizeOffset(Vector2 offset);
    void SetOffsets(Vector2 min, Vector2 max);
    /// Sets anchors, pivot and position, and on a stretched axis the size.
    void SetDock(Dock dock);

    // --- What comes of it ---

    Vector2 Size() const { return _size; }
    float Width() const { return _size.x; }
    float Height() const { return _size.y; }
    /// Changes the size offset so that this size results.
    void SetSize(Vector2 size);
    void SetWidth(float width) { SetSize({width, _size.y}); }
    void SetHeight(float height) { SetSize({_size.x, height}); }

    /// In its own space, whose origin is the pivot.
    Rect LocalRect() const { return {-_pivot.x * _size.x, -_pivot.y * _size.y, _size.x, _size.y}; }
    /// In screen pixels: bottom left, top left, top right, bottom right.
    std::array<Vector3, 4> WorldCorners() const;
    /// The upright rectangle around its corners, in screen pixels.
    Rect ScreenRect() const;

    // --- Points ---

    /// Whether a point of the screen lies on it.
    bool Contains(Vector2 screenPoint) const;
    /// The point of its plane, in the world, that lies under a point of the screen. None when the plane is
    /// seen from its edge.
    std::optional<Vector3> Project(Vector2 screenPoint) const;
    /// The same in its own space.
    std::optional<Vector2> ProjectToLocal(Vector2 screenPoint) const;
    /// A point in another rectangle's space, seen from this one's.
    Vector2 PointFrom(const RectTransform& other, Vector2 point) const;

    /// The canvas that shows it; empty when there is none.
    Ref<Canvas> GetCanvas() const;

    RectTransform* AsRectangle() override { return this; }
    void WhenFieldsSet() override;

  protected:
    void WhenParentChanged(bool keepsWorldPose) override;
    void WhenPositionSet() override;

  private:
    friend class Canvas;
    friend class CanvasGroup;
    friend class ClipArea;
    friend class Graphic;
    friend class LayoutGroup;
    friend class CanvasWalk;

    void ApplyDock();
    void ApplyMargins();
    Vector2 ParentSize() const;
    /// Where the pivot lies, in the parent's space, with an anchored position of zero.
    Vector2 AnchorPoint() const;
    /// Derives size and position anew, and those of all below if they depend on it.
    void Update(bool pivotMoved = false);

    Vector2 _anchorMin{0.5f, 0.5f};
    Vector2 _anchorMax{0.5f, 0.5f};
    Vector2 _pivot{0.5f, 0.5f};
    Vector2 _position;
    float _width = 100, _height = 100;  // the size offset

    // For files: taken over into the fields above when they are read.
    Dock _dock = Dock::None;
    Vector4 _margins;  // towards the parent's left, bottom, right and top side, as far as it is tied to them

    Vector2 _size{100, 100};
    Vector2 _lastPosition, _lastOffset{100, 100};  // position and size offset at the last update

    // What its object shows and does on the canvas, so that a frame finds it without searching.
    Graphic* _graphic = nullptr;
    CanvasGroup* _group = nullptr;
    ClipArea* _clip = nullptr;
    LayoutGroup* _layout = nullptr;
    Canvas* _canvas = nullptr;
};

/// The rectangle of a component's object; MissingComponentError when the object stands on no canvas.
RectTransform& RectangleOf(const Component& component);

}  // namespace Engine

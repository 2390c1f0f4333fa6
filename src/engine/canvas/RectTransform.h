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

/// The common ways to anchor a rectangle to its parent. Its pivot is midway between the anchors.
enum class Dock : uint8_t {
    None,  // leaves the anchors as they are
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
    // Rows are as wide as the parent, columns as high, and Fill both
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

/// A rectangle on a canvas, placed relative to its parent's rectangle. New objects below it are given one.
///
/// Two anchors mark points of the parent, as fractions of its size from the lower left. If they coincide, the
/// rectangle keeps its size and its distance from that point; if not, it stretches with the parent. Sizes and
/// local positions are in canvas units; world positions are in screen pixels from the bottom left. Setting a
/// value updates the size and position immediately, without waiting for a layout.
class RectTransform : public Transform {
    REFLECTED(RectTransform, Transform)

  public:
    // --- How it is tied to its parent ---

    Vector2 AnchorMin() const { return _anchorMin; }
    Vector2 AnchorMax() const { return _anchorMax; }
    /// The point that positions refer to and about which it rotates, as a fraction of its own size.
    Vector2 Pivot() const { return _pivot; }
    /// From the anchor point to the pivot. If the anchors are apart, the anchor point divides the space
    /// between them as the pivot divides the rectangle.
    Vector2 AnchoredPosition() const { return _position; }
    /// How much larger it is than the space between its anchors; its size, if they coincide.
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
    /// Sets the anchors, the pivot and the position, and on a stretched axis the size.
    void SetDock(Dock dock);

    // --- The resulting size and place ---

    Vector2 Size() const { return _size; }
    float Width() const { return _size.x; }
    float Height() const { return _size.y; }
    /// Changes the size offset so that the rectangle has this size.
    void SetSize(Vector2 size);
    void SetWidth(float width) { SetSize({width, _size.y}); }
    void SetHeight(float height) { SetSize({_size.x, height}); }

    /// The rectangle in its own space, whose origin is the pivot.
    Rect LocalRect() const { return {-_pivot.x * _size.x, -_pivot.y * _size.y, _size.x, _size.y}; }
    /// The corners in screen pixels: bottom left, top left, top right, bottom right.
    std::array<Vector3, 4> WorldCorners() const;
    /// The axis-aligned rectangle around its corners, in screen pixels.
    Rect ScreenRect() const;

    // --- Points ---

    /// Whether a point of the screen is inside it.
    bool Contains(Vector2 screenPoint) const;
    /// Returns the point on its plane, in the world, that is under a point of the screen; nullopt if the
    /// plane is seen edge-on.
    std::optional<Vector3> Project(Vector2 screenPoint) const;
    /// The same in its own space. Also returns nullopt if its scale is 0.
    std::optional<Vector2> ProjectToLocal(Vector2 screenPoint) const;
    /// Converts a point from another rectangle's space to this one's.
    Vector2 PointFrom(const RectTransform& other, Vector2 point) const;

    /// Returns the canvas that shows it, or an empty reference.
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
    /// Returns where the pivot is, in the parent's space, if the anchored position is zero.
    Vector2 AnchorPoint() const;
    /// Recalculates size and position, and those of everything below that depends on them.
    void Update(bool pivotMoved = false);

    Vector2 _anchorMin{0.5f, 0.5f};
    Vector2 _anchorMax{0.5f, 0.5f};
    Vector2 _pivot{0.5f, 0.5f};
    Vector2 _position;
    float _width = 100, _height = 100;  // the size offset

    // Only set by files. After reading, these are applied to the fields above.
    Dock _dock = Dock::None;
    Vector4 _margins;  // left, bottom, right, top: distances from the edges that it is anchored to

    Vector2 _size{100, 100};
    Vector2 _lastPosition, _lastOffset{100, 100};  // position and size offset at the last update

    // Components of its object, kept here so that no frame has to search for them.
    Graphic* _graphic = nullptr;
    CanvasGroup* _group = nullptr;
    ClipArea* _clip = nullptr;
    LayoutGroup* _layout = nullptr;
    Canvas* _canvas = nullptr;
};

/// Returns the rectangle of a component's object. Throws MissingComponentError if it is not on a canvas.
RectTransform& RectangleOf(const Component& component);

}  // namespace Engine

#pragma once

#include <cmath>

#include "engine/canvas/ClipArea.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/runtime/Event.h"

namespace Engine {

/// Shows a part of a taller rectangle, which fingers, the mouse wheel and code scroll up and down. It keeps
/// moving when it is released, and its ends are elastic.
///
/// Whether growing content keeps its upper or its lower end in place depends on its anchors and pivot: lists
/// are anchored at the top, conversations at the bottom.
class ScrollArea : public ClipArea,
                   public PointerDownListener,
                   public DragBeginListener,
                   public DragListener,
                   public DragEndListener {
    REFLECTED(ScrollArea, ClipArea)

  public:
    const Ref<RectTransform>& Content() const { return _content; }
    void SetContent(const Ref<RectTransform>& content) { _content = content; }

    /// 1 shows the content's top, 0 its bottom. It is 1 if all of the content fits into the area.
    float VerticalPosition() const;
    /// Stops any movement.
    void SetVerticalPosition(float position);

    /// Raised in every frame in which the position has changed, with (0, vertical position), before that
    /// frame's layout.
    Event<Vector2>& Changed() { return _changed; }

    /// Whether it moves too fast for anyone to aim at something in it.
    bool IsScrollingFast() const { return std::abs(_speed) > 200; }

    /// Scrolls by notches of the mouse wheel; positive ones show what is further up.
    void Scroll(float notches);

    void OnPointerDown(const PointerEvent& event) override;
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;

  protected:
    /// Stops it, so that it is at rest when the screen is shown again.
    void WhenDisabled() override { _speed = _glide = _dragged = 0; }
    void EachLateFrame() override;

  private:
    /// How far the content's top is above the area's, and how far it may be.
    struct Extent {
        float top, most;
    };
    Extent GetExtent() const;
    /// Returns how far it has been pulled beyond its ends: positive at the bottom, negative at the top.
    float Overshoot() const;
    void MoveContent(float up);

    Ref<RectTransform> _content;

    float _speed = 0;  // canvas units per second, upwards
    float _glide = 0;  // distance that the wheel has yet to scroll
    bool _isDragged = false;
    float _dragged = 0;  // since the last frame
    Vector2 _lastPosition{0, 1};
    float _lastTop = 0;
    Event<Vector2> _changed;
};

}  // namespace Engine

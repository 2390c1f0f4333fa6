#pragma once

#include <cmath>

#include "engine/canvas/ClipArea.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/runtime/Event.h"

namespace Engine {

/// Shows a part of a higher rectangle, which fingers, the mouse wheel and code move up and down. It runs on
/// when it is let go and gives way at its ends.
///
/// Whether a content that grows keeps its upper or its lower end in place is up to its anchors and pivot:
/// lists hang from the top, conversations stand on the bottom.
class ScrollArea : public ClipArea,
                   public PointerDownListener,
                   public DragBeginListener,
                   public DragListener,
                   public DragEndListener {
    REFLECTED(ScrollArea, ClipArea)

  public:
    const Ref<RectTransform>& Content() const { return _content; }
    void SetContent(const Ref<RectTransform>& content) { _content = content; }

    /// 1 shows the content's top, 0 its bottom. A content that is not higher than the area is at both; it
    /// reads 1.
    float VerticalPosition() const;
    /// Stops any movement.
    void SetVerticalPosition(float position);

    /// Raised in each frame in which the position has changed, with (0, vertical position), before the layout
    /// of that frame.
    Event<Vector2>& Changed() { return _changed; }

    /// Too fast for anybody to aim at something in it.
    bool IsRunning() const { return std::abs(_speed) > 200; }

    /// Notches of the mouse wheel; positive ones show what lies above.
    void Scroll(float notches);

    void OnPointerDown(const PointerEvent& event) override;
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;

  protected:
    /// Who comes back to a screen finds it at rest.
    void WhenDisabled() override { _speed = _glide = 0; }
    void EachLateFrame() override;

  private:
    /// How far the content's top lies above the area's, and how far it may.
    struct Extent {
        float top, most;
    };
    Extent GetExtent() const;
    /// How far it has been pulled beyond its ends: above 0 at the bottom, below 0 at the top.
    float Overshoot() const;
    void MoveContent(float up);

    Ref<RectTransform> _content;

    float _speed = 0;  // canvas units a second, upwards
    float _glide = 0;  // what the wheel still has to move
    bool _isDragged = false;
    float _dragged = 0;  // since the last frame
    Vector2 _lastPosition{0, 1};
    float _lastTop = 0;
    Event<Vector2> _changed;
};

}  // namespace Engine

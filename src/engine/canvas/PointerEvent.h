#pragma once

#include "engine/math/Vector2.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class RectTransform;

/// A finger or the mouse on a canvas. Positions are in screen pixels from the bottom left.
struct PointerEvent {
    static constexpr int Mouse = -1;

    int pointerId = 0;  // the finger's id, or Mouse
    Vector2 position;
    Vector2 pressPosition;
    Vector2 movement;         // since the last frame
    Ref<SceneObject> object;  // the one that the press hit
};

// Components implement these to receive events. An event goes to the nearest object, at or above the one that
// was hit, that has a component listening for it. RectTransform::Project converts an event's positions to
// points on a rectangle.

class PointerDownListener {
  public:
    virtual ~PointerDownListener() = default;
    virtual void OnPointerDown(const PointerEvent& event) = 0;
};

/// Receives the end of a press, whatever ends it: the finger leaves the screen, a drag of something else
/// begins, or the listener's object is deactivated.
class PointerUpListener {
  public:
    virtual ~PointerUpListener() = default;
    virtual void OnPointerUp(const PointerEvent& event) = 0;
};

/// Receives a press and release over the same listener, without a drag in between.
class PointerClickListener {
  public:
    virtual ~PointerClickListener() = default;
    virtual void OnPointerClick(const PointerEvent& event) = 0;
};

/// Receives the start of a drag: a press that has moved farther than an unsteady finger would.
class DragBeginListener {
  public:
    virtual ~DragBeginListener() = default;
    /// Whether it accepts a drag in this direction; otherwise the next listener above it is asked.
    virtual bool WantsDrag(Vector2 direction) const { return true; }
    virtual void OnDragBegin(const PointerEvent& event) = 0;
};
class DragListener {
  public:
    virtual ~DragListener() = default;
    virtual void OnDrag(const PointerEvent& event) = 0;
};
class DragEndListener {
  public:
    virtual ~DragEndListener() = default;
    virtual void OnDragEnd(const PointerEvent& event) = 0;
};

/// A component that follows the fingers in Input::Touches, such as a joystick. The canvas sends it no events,
/// and it ignores fingers that are already taken (Touch::isTaken). Deriving from this class lets scripts find
/// its object by name and touch it.
class TouchZone {
  public:
    virtual ~TouchZone() = default;
    /// Returns where a finger may go down, or null while the zone is disabled.
    virtual const RectTransform* TouchRectangle() const = 0;
};

}  // namespace Engine

#pragma once

#include "engine/math/Vector2.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class RectTransform;

/// A finger or the mouse on a canvas. Positions are pixels of the screen from its bottom left.
struct PointerEvent {
    static constexpr int Mouse = -1;

    int pointerId = 0;  // the finger's id, or Mouse
    Vector2 position;
    Vector2 pressPosition;
    Vector2 movement;         // since the last frame
    Ref<SceneObject> object;  // the one that was hit by the press
};

// Components implement these to take part. An event goes to the nearest object, at or above the one that was
// hit, on which at least one component listens to it. Positions of an event are turned into places on a
// rectangle by RectTransform::Project.

class PointerDownListener {
  public:
    virtual ~PointerDownListener() = default;
    virtual void OnPointerDown(const PointerEvent& event) = 0;
};

/// Whatever ends a press: the finger leaves the screen, a drag of something else begins, or the listener's
/// object is deactivated.
class PointerUpListener {
  public:
    virtual ~PointerUpListener() = default;
    virtual void OnPointerUp(const PointerEvent& event) = 0;
};

/// Down and up over the same listener, without a drag in between.
class PointerClickListener {
  public:
    virtual ~PointerClickListener() = default;
    virtual void OnPointerClick(const PointerEvent& event) = 0;
};

/// A press that has moved farther than a finger trembles.
class DragBeginListener {
  public:
    virtual ~DragBeginListener() = default;
    /// Whether it takes a drag that starts in this direction; else the next one above it is asked.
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

/// A component that reads the fingers itself, from Input::Touches, as a joystick does. The canvas sends it
/// nothing; it leaves fingers alone that are taken (Touch::isTaken). That it is one lets scripts find it by
/// its name, and touch it.
class TouchZone {
  public:
    virtual ~TouchZone() = default;
    /// Where a finger may go down; null while the zone is switched off.
    virtual const RectTransform* TouchRectangle() const = 0;
};

}  // namespace Engine

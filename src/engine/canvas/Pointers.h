#pragma once

#include <vector>

#include "engine/canvas/PointerEvent.h"

namespace Engine {

class CanvasSystem;
class Touchable;

/// Turns fingers and the mouse into the events of PointerEvent.h.
class Pointers {
  public:
    explicit Pointers(CanvasSystem& canvases) : _canvases(canvases) {}

    /// Delivers what has happened since the last frame.
    void Update();
    /// Ends the presses of listeners that have been deactivated.
    void ReleaseInactive();

  private:
    /// One pointer between down and up. Its listeners are found when it goes down, except for that of a drag,
    /// which is found when the drag begins.
    struct Press {
        PointerEvent event;
        Ref<SceneObject> up, click, drag;
        Ref<Touchable> touchable;
        bool isDragging = false;
    };

    void UpdateMouse();
    void Begin(int pointerId, Vector2 position);
    void Move(int pointerId, Vector2 position);
    void End(int pointerId, Vector2 position, bool isCancelled);
    Press* Find(int pointerId);
    void BeginDrag(Press& press);
    void SendUp(Press& press);
    void SendDragEnd(Press& press);

    CanvasSystem& _canvases;
    std::vector<Press> _presses;
    Ref<Touchable> _hovered;
};

}  // namespace Engine

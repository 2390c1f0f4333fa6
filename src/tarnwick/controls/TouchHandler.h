#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/core/TouchInfo.h"

namespace Vornhelm::Tarnwick::Controls {

class InteractableZone;

/// Gives the fingers on the screen to the touch zones below them. A finger belongs to the zones on which it
/// goes down; it never comes to another one by moving. On a desktop the mouse is one more finger.
class TouchHandler {
  public:
    /// The area covers the whole screen.
    void Initialize(const Ref<RectTransform>& interactiveArea, std::vector<Ref<InteractableZone>> zones);

    // --- Once a frame, in this order ---

    void CollectTouches();
    void DispatchTouches();
    /// Nothing is touched any more. Fingers that stay on the screen count as new ones next time.
    void LetGo();

  private:
    void Collect(int fingerId, TouchPhase phase, Vector2 position);
    static TouchInfo* FindTouch(std::vector<TouchInfo>& touches, int TouchInfo::*number, int value);

    Ref<RectTransform> _interactiveArea;
    std::vector<Ref<InteractableZone>> _zones;  // the highest priority first
    std::vector<TouchInfo> _touches, _formerTouches;
    int _firstNewId = 0;  // of the touches that came with the present frame
    int _nextId = 0;
    int _lastFrame = 0;
};

}  // namespace Vornhelm::Tarnwick::Controls

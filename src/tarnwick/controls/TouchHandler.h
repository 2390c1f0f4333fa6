#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/core/TouchInfo.h"

namespace Vornhelm::Tarnwick::Controls {

class InteractableZone;

/// Assigns the fingers on the screen to the touch zones below them. Only zones in which a finger touches down
/// can follow it, not those that it moves to later. On a desktop, the mouse counts as another finger.
class TouchHandler {
  public:
    /// `interactiveArea` covers the whole screen.
    void Initialize(const Ref<RectTransform>& interactiveArea, std::vector<Ref<InteractableZone>> zones);

    /// Call this once per frame, followed by DispatchTouches.
    void CollectTouches();
    void DispatchTouches();
    /// Releases all touches. Fingers that stay on the screen count as new ones the next time.
    void ResetTouches();

  private:
    void Collect(int fingerId, TouchPhase phase, Vector2 position);
    static TouchInfo* FindTouch(std::vector<TouchInfo>& touches, int TouchInfo::*number, int value);

    Ref<RectTransform> _interactiveArea;
    std::vector<Ref<InteractableZone>> _zones;  // highest priority first
    std::vector<TouchInfo> _touches, _formerTouches;
    int _firstNewId = 0;  // of the touches that began in this frame
    int _nextId = 0;
    int _lastFrame = 0;
};

}  // namespace Vornhelm::Tarnwick::Controls

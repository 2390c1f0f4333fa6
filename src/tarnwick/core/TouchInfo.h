#pragma once

#include "engine/canvas/RectTransform.h"
#include "engine/input/Key.h"

namespace Vornhelm::Tarnwick {

/// A finger, or the pressed mouse, as tracked by the controls.
struct TouchInfo {
    Engine::Vector3 Position;  // on the screen, in pixels; z is 0
    float Time = 0;            // engine time when the touch began, in seconds
    Engine::TouchPhase Phase = Engine::TouchPhase::Began;
    int FingerId = -1;  // -1 for the mouse
    int Id = -1;        // a sequence number
    /// Whether a control has claimed it for itself.
    bool IsCaptured = false;
    Engine::Ref<Engine::RectTransform> Area;

    TouchInfo Clone() const { return *this; }
    /// Returns the position relative to the area's pivot. The area has to cover the whole screen.
    Engine::Vector3 LocalPosition() const;
};

}  // namespace Vornhelm::Tarnwick

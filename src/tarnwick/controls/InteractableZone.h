#pragma once

#include "engine/canvas/PointerEvent.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/core/TouchInfo.h"

namespace Vornhelm::Tarnwick::Controls {

/// An area of the screen that follows one finger at a time, from when it touches the object's rectangle until
/// it is lifted, or leaves the rectangle if `_releaseOnExit` is set. `TouchHandler` assigns the fingers. If a
/// zone is disabled or hidden, it releases its finger at once.
class InteractableZone : public Component, public TouchZone {
    REFLECTED(InteractableZone, Component)

  public:
    /// If there are several zones under a finger, the one with the highest priority is asked first.
    int Priority() const { return _priority; }
    const RectTransform* TouchRectangle() const override;
    virtual bool Contains(const TouchInfo& touch) const;

    // --- The finger that the zone follows ---

    const std::optional<TouchInfo>& CapturedTouch() const { return _capturedTouch; }
    /// Marks the touch as captured, unless other zones may follow it as well.
    void Capture(TouchInfo& touch);
    /// Called once per frame.
    void TrackTouch(const TouchInfo& touch);
    /// Does nothing if there is none.
    void ReleaseTouch();
    /// Releases the touch, and drops any of its input that has not been used yet.
    virtual void ResetTouches() { ReleaseTouch(); }

  protected:
    virtual void OnTouchDown(const TouchInfo& touch) {}
    /// Called in every frame in which the finger stays down, even if it does not move.
    virtual void OnTouchMove(const TouchInfo& touch) {}
    virtual void OnTouchUp(const TouchInfo& touch) {}
    void WhenDisabled() override { ResetTouches(); }

  private:
    int _priority = 0;
    bool _exclusiveTouch = true;
    bool _releaseOnExit = true;  // releases a finger that leaves the rectangle
    std::optional<TouchInfo> _capturedTouch;
};

}  // namespace Vornhelm::Tarnwick::Controls

#pragma once

#include "engine/canvas/PointerEvent.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/core/TouchInfo.h"

namespace Vornhelm::Tarnwick::Controls {

/// A place on the screen that follows one finger at a time: from where it goes down on the object's rectangle
/// until it is lifted. `TouchHandler` gives the fingers out. Switched off or hidden, a zone lets go at once.
class InteractableZone : public Component, public TouchZone {
    REFLECTED(InteractableZone, Component)

  public:
    /// Of several zones under a finger, the one with the highest priority is asked first.
    int Priority() const { return _priority; }
    const RectTransform* TouchRectangle() const override;
    virtual bool Contains(const TouchInfo& touch) const;

    // --- The finger that it follows ---

    const std::optional<TouchInfo>& CapturedTouch() const { return _capturedTouch; }
    /// Marks the touch as captured if no other zone may have it as well.
    void Capture(TouchInfo& touch);
    /// Once a frame.
    void TrackTouch(const TouchInfo& touch);
    /// Nothing happens when there is none.
    void ReleaseTouch();
    /// Forgets all that was touched.
    virtual void LetGo() { ReleaseTouch(); }

  protected:
    virtual void OnTouchDown(const TouchInfo& touch) {}
    /// In each frame in which the finger stays, also when it rests.
    virtual void OnTouchMove(const TouchInfo& touch) {}
    virtual void OnTouchUp(const TouchInfo& touch) {}
    void WhenDisabled() override { LetGo(); }

  private:
    int _priority = 0;
    bool _exclusiveTouch = true;
    bool _releaseOnExit = true;  // lets go of a finger that leaves the rectangle
    std::optional<TouchInfo> _capturedTouch;
};

}  // namespace Vornhelm::Tarnwick::Controls

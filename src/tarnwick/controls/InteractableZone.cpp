#include "tarnwick/controls/InteractableZone.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(InteractableZone, _priority, _exclusiveTouch, _releaseOnExit)

const RectTransform* InteractableZone::TouchRectangle() const {
    return IsActiveAndEnabled() ? &RectangleOf(*this) : nullptr;
}

bool InteractableZone::Contains(const TouchInfo& touch) const {
    return RectangleOf(*this).Contains({touch.Position.x, touch.Position.y});
}

void InteractableZone::Capture(TouchInfo& touch) {
    touch.IsCaptured = _exclusiveTouch;
    _capturedTouch = touch;
    OnTouchDown(touch);
}

void InteractableZone::TrackTouch(const TouchInfo& touch) {
    _capturedTouch = touch;
    // Ignore the last movement, because the screen may have changed its shape.
    if (touch.Phase == TouchPhase::Cancelled) return ResetTouches();
    if (touch.Phase == TouchPhase::Ended || (_releaseOnExit && !Contains(touch))) {
        ReleaseTouch();
    } else {
        OnTouchMove(touch);
    }
}

void InteractableZone::ReleaseTouch() {
    if (!_capturedTouch) return;
    // Clear it first, because a listener may disable the zone.
    const TouchInfo touch = *std::exchange(_capturedTouch, std::nullopt);
    OnTouchUp(touch);
}

}  // namespace Vornhelm::Tarnwick::Controls
